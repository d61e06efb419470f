import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { root, run } from './run.mjs';

/** Stands for a file where something failed outside of all tests that can be named. */
const NOWHERE = 'outside of the tests';

const readReport = (path) => {
  try {
    return JSON.parse(readFileSync(path, 'utf8'));
  } catch {
    // The run broke before it was written.
    return { results: [], errors: '' };
  }
};

/** Runs some of vitest's projects, or only the files with some words in their names; gives the result of each test. */
const runVitest = async (projects, env, files) => {
  const folder = mkdtempSync(join(tmpdir(), 'quorvelane-report-'));
  const report = join(folder, 'report.json');
  const filter = [...projects.map((project) => `--project=${project}`), ...files];
  const reporters = ['--reporter=default', `--reporter=${join(root, 'tools/reportTests.mjs')}`];
  const hasFailed = await run('npx', ['vitest', 'run', ...filter, ...reporters], {
    env: { ...env, TEST_REPORT: report },
    show: true,
  }).then(
    () => false,
    () => true,
  );
  const { results, errors } = readReport(report);
  rmSync(folder, { recursive: true });
  const isExplained = !hasFailed || results.some(({ isPassed }) => !isPassed);
  return isExplained ? results : [...results, { file: NOWHERE, name: NOWHERE, isPassed: false, reason: errors }];
};

const isFailed = ({ isPassed }) => !isPassed;

const count = (results, repeated = []) => {
  const failures = results.filter(isFailed);
  return { passed: results.length - failures.length, failed: failures.length, failures, repeated };
};

/**
 * Runs what failed once more, with its whole file: tests of a file build on each other. Only what fails twice counts
 * as failed; `repeated` tells what failed once. `mayRepeat` chooses what gets a second run.
 */
export const runTestsTwice = async (projects, env, files, mayRepeat = isFailed) => {
  const first = await runVitest(projects, env, files);
  const failed = first.filter((result) => isFailed(result) && mayRepeat(result));
  if (failed.length === 0) return count(first);

  const failures = new Set(failed.map(({ name }) => name));
  const broken = new Set(failed.map(({ file }) => file));
  console.log(`\nOnce more, since it failed:\n${[...failures].map((name) => `  ${name}`).join('\n')}`);
  const second = await runVitest(projects, env, broken.has(NOWHERE) ? files : [...broken]);

  // A file that broke has no results for its tests: whatever fails there in the second run counts as failed twice.
  const hasFailedTwice = ({ file, name, isPassed }) =>
    !isPassed && (name === file || failures.has(file) || failures.has(name));
  const isDone = new Set([NOWHERE, ...second.map(({ file }) => file)]);
  const results = [
    ...first.filter(({ file }) => !isDone.has(file)),
    ...second.map((result) => ({ ...result, isPassed: !hasFailedTwice(result) })),
  ];
  const red = new Set(results.filter(isFailed).map(({ name }) => name));
  const failedOnce = new Map([...second.filter(isFailed), ...failed].map((result) => [result.name, result]));
  return count(
    results,
    [...failedOnce.values()].filter(({ name }) => !red.has(name)),
  );
};
