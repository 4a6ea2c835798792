/** Paints the app's icon from the logo mark: `npx tsx tools/paintIcon.ts`. */

import { writeFileSync } from 'node:fs';
import { chromium } from 'playwright-core';
import { logoMarkMarkup } from '#elements/logoMark';
import { findBrowser } from '../tests/findBrowser.mjs';

const site = new URL('../public/', import.meta.url);

// Flat colours keep the file small; the whirlwind leaves the corners free for round masks.
const icon = (corner: number): string => `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 512 512">
<clipPath id="edge"><rect width="512" height="512" rx="${corner}"/></clipPath>
<g clip-path="url(#edge)"><path fill="#0f1620" d="M0 0H512V512H0Z"/><path fill="#1d2b3c" d="M168 0H512L403 512H59Z"/>
<g transform="translate(64 55) scale(6)">${logoMarkMarkup}</g></g>
</svg>
`;

writeFileSync(new URL('favicon.svg', site), icon(112));

const browser = await chromium.launch({ executablePath: findBrowser() });
const page = await browser.newPage({ viewport: { width: 512, height: 512 } });
await page.setContent(`<body style="margin:0">${icon(0)}`);
writeFileSync(new URL('icon-512.png', site), await page.screenshot());
await browser.close();
