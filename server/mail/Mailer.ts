import { mkdir, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import type { Database } from '../database/openDatabase';
import type { Errands } from '../Errands';
import type { ServerSettings } from '../settings';
import type { World } from '../World';

export interface Mail {
  id: number; // of its row, which says whether it went out
  kind: 'confirm' | 'reset';
  to: string;
  subject: string;
  text: string;
}

type Deliver = (mail: Mail) => Promise<void>;

/** Sends mail after the answer. What a mail says is kept nowhere, only that it went out. */
export class Mailer {
  private readonly deliver: Deliver;

  constructor(
    settings: ServerSettings,
    private readonly database: Database,
    world: World,
    private readonly errands: Errands,
    private readonly report: (error: unknown) => void,
  ) {
    this.deliver = deliverer(settings, world);
  }

  send(mail: Mail): void {
    this.errands.begin(async () => {
      let status: 'sent' | 'failed' = 'sent';
      try {
        await this.deliver(mail);
      } catch (error) {
        status = 'failed';
        this.report(error);
      }
      await this.database.db.updateTable('mails').set({ status }).where('id', '=', mail.id).execute();
    });
  }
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
    const host = import('nodemailer').then(({ createTransport }) => createTransport(smtpUrl));
    return async ({ to, subject, text }) => {
      // As a record: a comma in an address names no second one.
      await (await host).sendMail({ from: mailFrom, to: { name: '', address: to }, subject, text });
    };
  }
  return async () => {};
}
