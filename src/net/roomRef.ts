/** Stands for a room's invite code in events: enough to tell rooms apart, not enough to join one. */
export async function roomRef(code: string): Promise<string | null> {
  try {
    const digest = await crypto.subtle.digest('SHA-256', new TextEncoder().encode(code));
    return hex(new Uint8Array(digest, 0, 6));
  } catch {
    return null; // without a secure page there is no digest
  }
}

export function randomHexId(): string {
  return hex(crypto.getRandomValues(new Uint8Array(8)));
}

function hex(bytes: Uint8Array): string {
  return Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('');
}
