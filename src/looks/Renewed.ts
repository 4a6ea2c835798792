/** Something that stays for as long as what it was made from is the same. */
export class Renewed<Thing extends { dispose(): void }> {
  current: Thing | null = null;
  private source = 'null';

  /** From nothing comes nothing. */
  from<Source>(source: Source | null, make: (source: Source) => Thing | null): void {
    const text = JSON.stringify(source);
    if (text === this.source) return;
    this.source = text;
    this.current?.dispose();
    this.current = source === null ? null : make(source);
  }
}
