import { mkdir, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import type { Database } from '../database/openDatabase';
import type { Errands } from '../Errands';
import { Limiter } from '../Limiter';
import type { TellFault } from '../reports/faults';
import type { ServerSettings } from '../settings';
import type { World } from '../World';

export interface Mail {
  id: number; // of its row, which says whether it went out
  kind: 'confirm' | 'reset' | 'notice';
  to: string;
  subject: string;
  text: string;
}

type Deliver = (mail: Mail) => Promise<void>;

const hour = 60 * 60 * 1000;
const mostToAddress = 5; // an hour and kind, whoever names it: sign-ups may name a stranger's
const patienceMs = 10_000; // with a mail server that says nothing

/** Sends mail after the answer. What a mail says is kept nowhere, only that it went out. */
export class Mailer {
  private readonly deliver: Deliver;
  private readonly toAddress: Limiter;

  constructor(
    settings: ServerSettings,
    private readonly database: Database,
    world: World,
    private readonly errands: Errands,
    private readonly tellFault: TellFault,
  ) {
    this.deliver = deliverer(settings, world);
    this.toAddress = new Limiter(mostToAddress, hour, world);
  }

  /** Counts as a mail, unless it can't be sent. */
  mayWriteTo(address: string, kind: Mail['kind']): boolean {
    return this.toAddress.take(keyOf(address, kind));
  }

  send(mail: Mail): void {
    this.errands.begin(async () => {
      let status: 'sent' | 'failed' = 'sent';
      try {
        await this.deliver(mail);
      } catch (error) {
        status = 'failed';
        this.toAddress.take(keyOf(mail.to, mail.kind), -1);
        this.tellFault(withoutAddress(error), 'mail');
      }
      await this.database.db.updateTable('mails').set({ status }).where('id', '=', mail.id).execute();
    });
  }
}

const keyOf = (address: string, kind: Mail['kind']): string => `${kind} ${address}`;

/** An address of a mail server may hold its options. */
function impatient(smtpUrl: string): string {
  const url = new URL(smtpUrl);
  for (const wait of ['connectionTimeout', 'greetingTimeout', 'socketTimeout']) {
    if (!url.searchParams.has(wait)) url.searchParams.set(wait, String(patienceMs));
  }
  return url.href;
}

/** A mail server repeats the address that it refuses. */
function withoutAddress(error: unknown): unknown {
  const isRefusal = error instanceof Error && 'code' in error && error.code === 'EENVELOPE';
  return isRefusal ? new Error('The mail server refused an address.') : error;
}

function deliverer({ smtpUrl, mailFrom, mailOutbox }: ServerSettings, world: World): Deliver {
  if (mailOutbox !== null) {
    return async (mail) => {
      await mkdir(mailOutbox, { recursive: true });
      const name = `${world.now()}-${mail.kind}-${world.randomBytes(4).toString('hex')}.txt`;
      const text = `To: ${mail.to}\nSubject: ${mail.subject}\n\n${mail.text}\n`;
      await writeFile(join(mailOutbox, name), text, { mode: 0o600 }); // its links open accounts
    };
  }
  if (smtpUrl !== null) {
    const host = import('nodemailer').then(({ createTransport }) => createTransport(impatient(smtpUrl)));
    return async ({ to, subject, text }) => {
      // As a record: a comma in an address names no second one.
      await (await host).sendMail({ from: mailFrom, to: { name: '', address: to }, subject, text });
    };
  }
  return async () => {};
}
