import type { Texture } from 'three';

/** The textures of looks, by who needs them: nothing on show is disposed, nothing else is kept. */
export class LookTextures {
  private readonly owners = new Map<string, Map<string, Texture>>();

  get(owner: string, part: string, make: () => Texture): Texture {
    const parts = this.owners.get(owner) ?? new Map<string, Texture>();
    this.owners.set(owner, parts);
    const texture = parts.get(part) ?? make();
    parts.set(part, texture);
    return texture;
  }

  keep(isWanted: (owner: string) => boolean): void {
    for (const [owner, parts] of this.owners) {
      if (isWanted(owner)) continue;
      for (const texture of parts.values()) texture.dispose();
      this.owners.delete(owner);
    }
  }

  describe(): string[] {
    return [...this.owners].map(([owner, parts]) => `${owner}: ${[...parts.keys()].join(', ')}`);
  }
}
