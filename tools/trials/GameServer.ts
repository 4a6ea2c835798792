import { type ChildProcess, spawn } from 'node:child_process';
import { once } from 'node:events';
import { setTimeout as wait } from 'node:timers/promises';

const tellCpu = 'data:text/javascript,process.on("message",()=>process.send(process.cpuUsage()))';

/** The built server as a process of its own, on loopback. It can be killed, and started again at the same address. */
export class GameServer {
  private readonly port = 15_000 + Math.floor(Math.random() * 15_000); // below those that systems give out
  readonly address = `http://127.0.0.1:${this.port}`;
  private process: ChildProcess | null = null;

  /** `env` as an operator would set it. Whoever names an address in `x-forwarded-for` calls from there. */
  constructor(
    private readonly env: Readonly<Record<string, string>>,
    private readonly program = 'dist/server/main.js',
  ) {}

  /** Gives the time until the first answer, ms. */
  async start(): Promise<number> {
    const begun = performance.now();
    const started = spawn(process.execPath, ['--import', tellCpu, this.program], {
      env: {
        ...process.env,
        HOST: '127.0.0.1',
        PORT: String(this.port),
        TRUST_PROXY: '127.0.0.1',
        ...this.env,
      },
      stdio: ['ignore', 'ignore', 'inherit', 'ipc'],
    });
    this.process = started;
    while (started.exitCode === null) {
      if (await fetch(`${this.address}/api/config`).catch(() => null)) return performance.now() - begun;
      await wait(2);
    }
    throw new Error('The server ended before it answered.');
  }

  /** Processor time since its start. */
  async cpuMs(): Promise<number> {
    if (!this.process) return 0;
    this.process.send('cpu');
    const [{ user, system }]: NodeJS.CpuUsage[] = await once(this.process, 'message');
    return (user + system) / 1000;
  }

  async end(signal: 'SIGTERM' | 'SIGKILL' = 'SIGTERM'): Promise<void> {
    const running = this.process;
    this.process = null;
    if (!running || running.exitCode !== null) return;
    const ended = once(running, 'exit');
    running.kill(signal);
    await ended;
  }
}
