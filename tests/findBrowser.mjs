// The browser for the runs that need one: a setting, what is on PATH, or the system's own package.
import { findProgram, installSystemPackages } from './systemPrograms.mjs';

const names = ['chromium', 'google-chrome', 'google-chrome-stable', 'chromium-browser', 'microsoft-edge'];

/** Path of a Chromium-like browser; throws one clear line when there is none. */
export function findBrowser() {
  const known = process.env.KESTROVA_BROWSER || findProgram(names);
  if (known) return known;
  installSystemPackages(['chromium', 'fonts-liberation']);
  const installed = findProgram(names);
  if (installed) return installed;
  throw new Error(
    'The browser runs need Chromium or Chrome: install it, or set KESTROVA_BROWSER to its path.',
  );
}
