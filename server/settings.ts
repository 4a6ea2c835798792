import { isIP } from 'node:net';
import { join, resolve } from 'node:path';
import { compile } from '@fastify/proxy-addr';
import { buildSettings } from '#buildSettings';
import { isRecord } from '#core/maths/canonicalJson';

interface IceServer {
  urls: string | string[];
  username?: string;
  credential?: string;
}

/** Of this machine and of private networks, as the web server knows them. */
export const networkNames = ['loopback', 'linklocal', 'uniquelocal'];

/** What the operator sets when the server starts. The README lists them. */
export interface ServerSettings {
  host: string;
  port: number;
  dataDir: string;
  ownFile: string; // the database, unless another is named
  database: string; // a PostgreSQL address, or a file's path
  siteUrl: string; // without "/" at the end; links in mails begin with it
  trustProxy: string[]; // addresses and networks of the proxies that name the players' addresses
  allowedOrigins: string[]; // other sites and apps that may call the API
  smtpUrl: string | null;
  mailFrom: string;
  mailOutbox: string | null; // a folder that takes mails as text files instead
  googleClientId: string | null;
  googleKeysUrl: string;
  iceServers: IceServer[]; // none: players use their own list
  turnSecret: string | null; // makes short-lived credentials for the `turn:` servers among them
  passwordCost: { memoryCost: number; timeCost: number }; // KiB; passes
}

export function readSettings(env: NodeJS.ProcessEnv): ServerSettings {
  const port = Number(env.PORT || 8080);
  if (!Number.isInteger(port) || port < 0 || port > 65_535) {
    throw new Error(`PORT must be a number from 0 to 65535, not "${env.PORT}".`);
  }
  const host = env.HOST || 'localhost';
  const siteUrl = env.SITE_URL || env.KESTROVA_SITE_URL || buildSettings.siteUrl || localAddress(host, port);
  if (!URL.canParse(siteUrl)) throw new Error(`SITE_URL must be an address, not "${siteUrl}".`);
  const dataDir = resolve(env.DATA_DIR || 'data');
  const ownFile = join(dataDir, 'kestrova.db');
  if (env.SMTP_URL && !URL.canParse(env.SMTP_URL)) {
    throw new Error('SMTP_URL must be an address such as smtps://name:password@mail.example.'); // it holds a password
  }
  return {
    host,
    port,
    dataDir,
    ownFile,
    database: env.DATABASE_URL || ownFile,
    siteUrl: siteUrl.replace(/\/+$/, ''),
    trustProxy: readProxies(env.TRUST_PROXY),
    allowedOrigins: listed(env.ALLOWED_ORIGINS),
    smtpUrl: env.SMTP_URL || null,
    mailFrom: env.MAIL_FROM || `Kestrova <no-reply@${new URL(siteUrl).hostname}>`,
    mailOutbox: env.MAIL_OUTBOX ? resolve(env.MAIL_OUTBOX) : null,
    googleClientId: env.GOOGLE_CLIENT_ID || null,
    googleKeysUrl: 'https://www.googleapis.com/oauth2/v3/certs',
    iceServers: readIceServers(env.ICE_SERVERS),
    turnSecret: env.TURN_SECRET || null,
    passwordCost: { memoryCost: 19_456, timeCost: 2 },
  };
}

/** Where a browser on this machine finds the server. */
export function localAddress(host: string, port: number): string {
  const name = host === '0.0.0.0' || host === '::' ? 'localhost' : host;
  return new URL(`http://${name.includes(':') ? `[${name}]` : name}:${port}`).origin;
}

const listed = (text = ''): string[] =>
  text
    .split(',')
    .map((entry) => entry.trim())
    .filter(Boolean);

function readProxies(text: string | undefined): string[] {
  const proxies = listed(text);
  const unfit = proxies.find((proxy) => !isProxy(proxy));
  if (unfit === undefined) return proxies;
  throw new Error(
    `TRUST_PROXY must be "loopback" or the proxy's address or network, such as 10.0.0.0/8, not "${unfit}".`,
  );
}

function isProxy(text: string): boolean {
  // A bare number would be taken for an address.
  if (!networkNames.includes(text) && isIP(text.split('/')[0]) === 0) return false;
  try {
    return Boolean(compile(text));
  } catch {
    return false;
  }
}

/** As browsers take them: `[{"urls": "turn:…", "username": "…", "credential": "…"}]`. */
function readIceServers(text: string | undefined): IceServer[] {
  if (!text) return [];
  try {
    const servers: unknown = JSON.parse(text);
    if (Array.isArray(servers) && servers.every(isIceServer)) return servers;
  } catch {
    // Said below.
  }
  throw new Error('ICE_SERVERS must be a JSON list of records with "urls".');
}

function isIceServer(value: unknown): value is IceServer {
  if (!isRecord(value)) return false;
  const urls = Array.isArray(value.urls) ? value.urls : [value.urls];
  const isOptionalText = (member: unknown) => member === undefined || typeof member === 'string';
  return (
    urls.length > 0 &&
    urls.every((url) => typeof url === 'string' && /^(stun|turn)s?:/.test(url)) &&
    isOptionalText(value.username) &&
    isOptionalText(value.credential)
  );
}
