import { buildWeb } from './buildWeb.mjs';
import { check } from './check.mjs';
import { findBrowser } from './findBrowser.mjs';
import { install } from './install.mjs';
import { explain } from './run.mjs';
import { runTests, runTestsTwice } from './runTests.mjs';

const REASON_LENGTH = 1500;

const journeysIn = (browser) => async () => {
  try {
    const found = await findBrowser(browser);
    await buildWeb();
    return await runTestsTwice(['journeys'], found);
  } catch (error) {
    console.error(error.output ?? '', `\n${error.message}`);
    return { passed: 0, failed: 1 };
  }
};

const usual = { check, unit: () => runTests(['logic', 'screens']), journeys: journeysIn('Chromium') };
const parts = { ...usual, firefox: journeysIn('Firefox') };

const wanted = process.argv.slice(2);
try {
  const unknown = wanted.find((name) => !(name in parts));
  if (unknown) throw new Error(`There is no part "${unknown}". Choose from: ${Object.keys(parts).join(', ')}.`);
  await install();
} catch (error) {
  explain(error);
}
const totals = { passed: 0, failed: 0, failures: [], repeated: [] };
for (const part of wanted.length > 0 ? wanted : Object.keys(usual)) {
  const { passed, failed, failures = [], repeated = [] } = await parts[part]();
  totals.passed += passed;
  totals.failed += failed;
  totals.failures.push(...failures);
  totals.repeated.push(...repeated);
}
console.log('');
for (const { name, reason = '' } of totals.failures)
  console.log(`failed: ${name}\n${reason.slice(0, REASON_LENGTH)}\n`);
for (const name of totals.repeated) console.log(`needed a second run: ${name}`);
console.log(`${totals.passed} passed, ${totals.failed} failed`);
process.exit(totals.failed > 0 ? 1 : 0);
