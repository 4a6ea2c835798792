import { isRecord } from '#core/maths/canonicalJson';
import { badRequest } from './Refusal';

/** Reads the members of a request's body. One that is missing or of the wrong kind refuses the request. */
export class Fields {
  private readonly source: Readonly<Record<string, unknown>>;

  constructor(body: unknown) {
    if (!isRecord(body)) throw badRequest();
    this.source = body;
  }

  has(name: string): boolean {
    return this.source[name] !== undefined && this.source[name] !== null;
  }

  /** At most `longest` characters, none of them NUL, which PostgreSQL can't store. */
  text(name: string, longest: number): string {
    const value = this.source[name];
    if (typeof value !== 'string' || value.length > longest || value.includes('\0')) throw badRequest();
    return value;
  }

  choice<T extends string>(name: string, choices: readonly T[]): T {
    const found = choices.find((choice) => choice === this.source[name]);
    if (found === undefined) throw badRequest();
    return found;
  }

  wholeNumber(name: string, lowest: number, highest: number): number {
    const value = this.source[name];
    if (typeof value !== 'number' || !Number.isInteger(value) || value < lowest || value > highest) {
      throw badRequest();
    }
    return value;
  }

  number(name: string): number {
    const value = this.source[name];
    if (typeof value !== 'number' || !Number.isFinite(value)) throw badRequest();
    return value;
  }

  flag(name: string): boolean {
    const value = this.source[name];
    if (typeof value !== 'boolean') throw badRequest();
    return value;
  }

  list(name: string, longest: number): unknown[] {
    const value = this.source[name];
    if (!Array.isArray(value) || value.length > longest) throw badRequest();
    return value;
  }

  /** A record as JSON, of at most `longest` characters. */
  json(name: string, longest: number): string {
    const value = this.source[name];
    const text = isRecord(value) ? write(value) : null;
    if (text === null || text.length > longest) throw badRequest();
    return text;
  }

  record(name: string): Fields {
    return new Fields(this.source[name]);
  }
}

/** Null for lists in lists in lists: what can be read can't always be written. */
function write(value: object): string | null {
  try {
    return JSON.stringify(value);
  } catch {
    return null;
  }
}
