import { makeElement } from '#elements/makeElement';

const holdMs = 600;

interface VersionTexts {
  readonly short: string;
  readonly full: string;
}

export function versionTexts(game: string, server: string): VersionTexts {
  const full = `Game ${game} · Server ${server}`;
  const release = /^\d+\.\d+\.\d+/.exec(game)?.[0];
  return { short: release ? `Version ${release}` : full, full };
}

/** Players read the release. Who reports a fault holds the line down and gets the build and the server as well. */
export function versionLine(game: string, server: string): HTMLElement {
  const { short, full } = versionTexts(game, server);
  const line = makeElement('p', { class: 'set-version', testid: 'settings-version' }, short);
  if (short === full) return line;
  let timer: ReturnType<typeof setTimeout> | undefined;
  const stop = (): void => clearTimeout(timer);
  line.classList.add('set-version-hold');
  line.addEventListener('pointerdown', () => {
    stop();
    timer = setTimeout(() => {
      line.textContent = line.textContent === short ? full : short;
    }, holdMs);
  });
  for (const type of ['pointerup', 'pointerleave', 'pointercancel']) line.addEventListener(type, stop);
  line.addEventListener('contextmenu', (event) => event.preventDefault());
  return line;
}
