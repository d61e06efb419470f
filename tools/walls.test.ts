/*
 * Checks two promises of the repository: which folders may import which, and that links in its
 * documents lead somewhere. For the first, pairs of tiny files are written into a temporary folder
 * laid out like the app, and dependency-cruiser judges them by the repository's own `forbidden`
 * rules. For the second, the real Markdown documents are read and their link targets looked up on
 * disk. The import cases share one temporary folder, so they rely on its being emptied between
 * them.
 */
import { existsSync, mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { tmpdir } from 'node:os';
import { dirname, join, relative } from 'node:path';
import { fileURLToPath } from 'node:url';
import { cruise, type ICruiseResult } from 'dependency-cruiser';
import { afterAll, expect, it } from 'vitest';

const { forbidden } = createRequire(import.meta.url)('../.dependency-cruiser.cjs');
const house = mkdtempSync(join(tmpdir(), 'quorvelane-walls-'));
afterAll(() => rmSync(house, { recursive: true }));

const build = (file: string, text: string) => {
  const path = join(house, 'apps/clinic/src', file);
  mkdirSync(dirname(path), { recursive: true });
  writeFileSync(path, text);
};

it.each([
  ['library/a.ts', 'records/money/b.ts', 'library-imports-no-layer-above'],
  ['components/a.tsx', 'records/patients/b.ts', 'components-imports-no-layer-above'],
  ['records/patients/a.ts', 'screens/patients/b.ts', 'records-imports-no-layer-above'],
  ['records/patients/a.ts', 'records/treatments/b.ts', 'patients-imports-no-room-above'],
  ['records/treatments/a.ts', 'records/patients/b.ts', undefined],
  ['screens/patients/a.ts', 'records/patients/b.ts', undefined],
  ['screens/patients/a.ts', 'records/rumours/b.ts', 'every-room-has-its-place-in-the-order'],
  ['screens/patients/list/a.ts', 'screens/account/b.ts', 'no-area-of-screens-imports-another'],
  ['screens/patients/list/a.ts', 'screens/patients/page/b.ts', undefined],
  ['screens/shell/a.ts', 'screens/patients/b.ts', undefined],
])('%s, which imports %s, breaks: %s', async (importer, imported, rule) => {
  build(imported, 'export const b = 1;\n');
  // From screens/patients/list/a.ts to screens/patients/page/b.ts this gives "../page/b". A file
  // below the importer's own folder would come out without a leading dot and be taken for a
  // package, hence the "./".
  const path = relative(dirname(importer), imported)
    .replace(/^(?!\.)/, './')
    .replace(/\.ts$/, '');
  build(importer, `import { b } from '${path}';\nexport const a = b;\n`);
  const { output } = await cruise(['apps'], { baseDir: house, ruleSet: { forbidden }, validate: true });
  const { violations } = (output as ICruiseResult).summary;
  // The whole list is compared: a second broken rule fails the case too, and `undefined` demands
  // that none is broken.
  expect(violations.map((violation) => violation.rule.name)).toEqual(rule ? [rule] : []);
  rmSync(join(house, 'apps'), { recursive: true });
});

const root = fileURLToPath(new URL('..', import.meta.url));
const documents = [
  'README.md',
  'ARCHITECTURE.md',
  'CONTRIBUTING.md',
  ...readdirSync(join(root, 'docs'))
    .filter((name) => name.endsWith('.md'))
    .map((name) => `docs/${name}`),
];

/** The headings of a document, as links name them: "For clinics" is "for-clinics". */
const headingsOf = (path: string) =>
  [...readFileSync(path, 'utf8').matchAll(/^#+ (.+)$/gm)].map(([, heading = '']) =>
    heading
      .toLowerCase()
      .replace(/[^\p{L}\p{N} -]/gu, '')
      .replaceAll(' ', '-'),
  );

it.each(documents)('%s links to files and headings that are there', (document) => {
  const links = [...readFileSync(join(root, document), 'utf8').matchAll(/\]\((?:<(.+?)>|([^)]+))\)|src="(.+?)"/g)].map(
    ([, withBrackets, plain, picture]) => withBrackets ?? plain ?? picture ?? '',
  );
  // A document in which the pattern finds no link would otherwise pass with nothing checked.
  expect(links).not.toEqual([]);
  const isThere = (link: string) => {
    const [file = '', heading] = link.split('#');
    // Links count from the document's own folder: "../README.md" in docs means the one at the
    // root.
    const path = join(root, dirname(document), file);
    return existsSync(path) && (!heading || headingsOf(path).includes(heading));
  };
  expect(links.filter((link) => !isThere(link))).toEqual([]);
});
