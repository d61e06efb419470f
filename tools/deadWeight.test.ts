import { createRequire } from 'node:module';
import { join } from 'node:path';
import { expect, it } from 'vitest';
import { root } from './run.mjs';

const require = createRequire(import.meta.url);
const leftOut = require('../apps/clinic/standIns/leftOut.js');
const { resolver } = require('../apps/clinic/metro.config.js');

const PART = 'react-native-web/dist/exports/Modal';

/** Where Metro finds the part when this file of the checkout asks for it. */
const find = (importer: string, dev: boolean): string => {
  const filePath = join(root, 'node_modules', PART, 'index.js');
  // The stub always answers with the real part's path, so any other path in the result comes from
  // the configuration.
  const context = { dev, originModulePath: join(root, importer), resolveRequest: () => ({ filePath }) };
  return resolver.resolveRequest(context, './exports/Modal', 'web').filePath;
};

it('leaves parts of packages out of builds, but not of what is being developed', () => {
  const PACKAGE = 'node_modules/react-native-web/dist/index.js';
  expect(find(PACKAGE, false)).toContain('leftOut');
  expect(find(PACKAGE, true)).toContain(PART);
  expect(() => find('apps/clinic/src/components/Own.tsx', false)).toThrow(`Own.tsx uses ${PART}`);
});

it('says what is missing where a part that was left out is used, and lets others pass it on', async () => {
  const part = leftOut(PART, ['Modal']);
  const passedOn = { ...part };
  // Extending needs a constructor with a prototype, so the declaration has to pass and only `new`
  // may throw.
  class Own extends part.Modal {}
  const reason = `${PART} is left out of this build`;
  expect(() => passedOn.Modal()).toThrow(reason);
  expect(() => part.default.show()).toThrow(reason);
  expect(() => new Own()).toThrow(reason);
  expect({} instanceof part.Modal).toBe(false);
  await expect(Promise.resolve(part)).resolves.toBe(part);
});
