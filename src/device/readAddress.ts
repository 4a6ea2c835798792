/** An address from outside, or null. `URL.canParse` is too young for some phones that play well. */
export function readAddress(text: string, base?: string): URL | null {
  try {
    return new URL(text, base);
  } catch {
    return null;
  }
}
