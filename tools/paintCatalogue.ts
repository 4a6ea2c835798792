/**
 * Paints the pictures of the looks that the store sells, all of them the work of this code:
 * `npx tsx tools/paintCatalogue.ts`.
 *
 * Files are named after what is in them, as catalogues want it; `index.json` says which look has which.
 */
import { createHash } from 'node:crypto';
import { mkdirSync, readdirSync, rmSync, writeFileSync } from 'node:fs';
import { pictureNotes } from './paintings/pictureNotes';
import { paintAll } from './paintings/studio';

const folder = new URL('../server/store/pictures/', import.meta.url);
mkdirSync(folder, { recursive: true });
const outdated = new Set(readdirSync(folder));

const save = (name: string, content: string | Buffer) => {
  writeFileSync(new URL(name, folder), content);
  outdated.delete(name);
};

const looks: Record<string, { files: Record<string, string> }> = {};
await paintAll('./catalogue.ts', [], (name, picture) => {
  const [id, part] = name.split('/');
  const file = `${createHash('sha256').update(picture).digest('hex')}.webp`;
  looks[id] ??= { files: {}, ...pictureNotes(id) };
  looks[id].files[part] = file;
  save(file, picture);
});
save('index.json', `${JSON.stringify(looks, null, 2)}\n`);
for (const name of outdated) rmSync(new URL(name, folder));
