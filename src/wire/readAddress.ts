/** What page and server both know of a web address; neither's own types reach here. */
interface WebAddress {
  readonly href: string;
  readonly origin: string;
  readonly protocol: string;
  readonly host: string;
  readonly hostname: string;
  readonly pathname: string;
  readonly search: string;
  readonly hash: string;
}

declare const URL: new (text: string, base?: string) => WebAddress;

/** An address from outside, or null. `URL.canParse` is too young for some phones that play well. */
export function readAddress(text: string, base?: string): WebAddress | null {
  try {
    return new URL(text, base);
  } catch {
    return null;
  }
}
