import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { buildWeb } from './buildWeb.mjs';
import { check } from './check.mjs';
import { findChromium } from './findChromium.mjs';
import { install } from './install.mjs';
import { explain, run } from './run.mjs';

/** Runs some of vitest's projects; a run that broke before its report counts as a failure. */
const runTests = async (projects, env) => {
  const folder = mkdtempSync(join(tmpdir(), 'quorvelane-report-'));
  const report = join(folder, 'report.json');
  const filter = projects.map((project) => `--project=${project}`);
  const reporters = ['--reporter=default', '--reporter=json', `--outputFile.json=${report}`];
  const hasFailed = await run('npx', ['vitest', 'run', ...filter, ...reporters], { env, show: true }).then(
    () => false,
    () => true,
  );
  try {
    const { numPassedTests: passed, numFailedTests: failed } = JSON.parse(readFileSync(report, 'utf8'));
    return { passed, failed: failed || Number(hasFailed) };
  } catch {
    return { passed: 0, failed: 1 };
  } finally {
    rmSync(folder, { recursive: true });
  }
};

const journeys = async () => {
  try {
    const CHROMIUM = await findChromium();
    await buildWeb();
    return await runTests(['journeys'], { CHROMIUM });
  } catch (error) {
    console.error(error.output ?? '', `\n${error.message}`);
    return { passed: 0, failed: 1 };
  }
};

const parts = { check, unit: () => runTests(['logic', 'screens']), journeys };

const wanted = process.argv.slice(2);
try {
  const unknown = wanted.find((name) => !(name in parts));
  if (unknown) throw new Error(`There is no part "${unknown}". Choose from: ${Object.keys(parts).join(', ')}.`);
  await install();
} catch (error) {
  explain(error);
}
const totals = { passed: 0, failed: 0 };
for (const part of wanted.length > 0 ? wanted : Object.keys(parts)) {
  const { passed, failed } = await parts[part]();
  totals.passed += passed;
  totals.failed += failed;
}
console.log(`\n${totals.passed} passed, ${totals.failed} failed`);
process.exit(totals.failed > 0 ? 1 : 0);
