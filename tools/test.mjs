import { readdirSync } from 'node:fs';
import { join } from 'node:path';
import { buildPhones } from './buildPhones.mjs';
import { buildWeb } from './buildWeb.mjs';
import { check } from './check.mjs';
import { findBrowser } from './findBrowser.mjs';
import { compileDatabase, install } from './install.mjs';
import { prepareClinic } from './prepareJourneys.mjs';
import { explain, root } from './run.mjs';
import { runTestsTwice } from './runTests.mjs';

const REASON_LENGTH = 1500;

/** Whether one of these words is in the name of a journey on phones; without any, all journeys are meant. */
const meansPhones = (words) =>
  words.length === 0 ||
  readdirSync(join(root, 'e2e/phone')).some((name) => words.some((word) => `e2e/phone/${name}`.includes(word)));

const journeysIn = (browser) => ({
  prepare: async (database, words) => {
    const web = buildWeb();
    const openBrowser = async () => {
      const [settings] = await Promise.all([findBrowser(browser), web, database]);
      if (browser === 'Firefox') return { settings };
      // Beside the unit tests this may run into a timeout. The journeys then prepare the clinic themselves.
      const clinic = await prepareClinic(settings).catch(() => undefined);
      return { settings: { ...settings, ...clinic?.setting }, remove: clinic?.remove };
    };
    // The bundler begins again while the database engine is still being compiled.
    const buildOthers = async () => {
      await web;
      if (browser !== 'Firefox' && meansPhones(words)) await buildPhones();
    };
    const [prepared] = await Promise.all([openBrowser(), buildOthers()]);
    return prepared;
  },
  run: async ({ settings, remove }, words) => {
    try {
      return await runTestsTwice(['journeys'], settings, words);
    } finally {
      remove?.();
    }
  },
});

const unitProjects = ['logic', 'logic-isolated', 'screens', 'screens-isolated'];
const usual = {
  check: { prepare: () => {}, run: check },
  unit: {
    prepare: (database) => database,
    run: (_, words) => runTestsTwice(unitProjects, {}, words, ({ isCutOff }) => isCutOff),
  },
  journeys: journeysIn('Chromium'),
};
const parts = { ...usual, firefox: journeysIn('Firefox') };

/** After the parts come words that the names of the test files must hold: `npm test -- journeys patients`. */
const wanted = process.argv.slice(2);
const words = wanted.filter((name) => !(name in parts));
const chosen = wanted.length > 0 ? wanted.filter((name) => name in parts) : Object.keys(usual);
try {
  if (chosen.length === 0)
    throw new Error(`There is no part "${words[0]}". Choose from: ${Object.keys(parts).join(', ')}.`);
  await install();
} catch (error) {
  explain(error);
}

const database = chosen.some((name) => name !== 'check') ? compileDatabase() : undefined;
// What later parts need is prepared while the first one runs.
const preparations = chosen.map(async (name) => parts[name].prepare(database, words));
// Without this, Node would end at a failed preparation. Its part reports the failure.
for (const preparation of preparations) preparation.catch(() => {});

const totals = { passed: 0, failed: 0, failures: [], repeated: [] };
const runPart = async (name) => {
  try {
    const prepared = await preparations[chosen.indexOf(name)];
    const { passed, failed, failures = [], repeated = [] } = await parts[name].run(prepared, words);
    totals.passed += passed;
    totals.failed += failed;
    totals.failures.push(...failures);
    totals.repeated.push(...repeated);
  } catch (error) {
    totals.failed += 1;
    totals.failures.push({ name, reason: `${error.output ?? ''}\n${error.message}` });
  }
};
// The tests begin as soon as their database is compiled: the checks leave half of the machine idle.
const checking = chosen.includes('check') ? runPart('check') : undefined;
for (const name of chosen.filter((other) => other !== 'check')) await runPart(name);
await checking;
console.log('');
const list = (words, results) => {
  for (const { name, reason = '' } of results) console.log(`${words}: ${name}\n${reason.slice(0, REASON_LENGTH)}\n`);
};
list('needed a second run', totals.repeated);
list('failed', totals.failures);
console.log(`${totals.passed} passed, ${totals.failed} failed`);
process.exit(totals.failed > 0 ? 1 : 0);
