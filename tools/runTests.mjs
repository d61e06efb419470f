import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join, relative } from 'node:path';
import { root, run } from './run.mjs';

/** Stands for a file where something failed outside of all tests that can be named. */
const NOWHERE = 'outside of the tests';

const readReport = (path) => {
  try {
    return JSON.parse(readFileSync(path, 'utf8')).testResults;
  } catch {
    // The run broke before it was written.
    return [];
  }
};

const resultsOf = ({ name: path, status, assertionResults, message }) => {
  const file = relative(root, path);
  const results = assertionResults
    .filter((test) => test.status === 'passed' || test.status === 'failed')
    .map(({ fullName, status: outcome, failureMessages = [] }) => ({
      file,
      name: `${file}: ${fullName}`,
      isPassed: outcome === 'passed',
      reason: failureMessages.join('\n'),
    }));
  // A hook such as `beforeAll` can fail, too, and belongs to no test.
  const isBroken = status === 'failed' && results.every(({ isPassed }) => isPassed);
  return isBroken ? [...results, { file, name: file, isPassed: false, reason: message }] : results;
};

/** Runs some of vitest's projects, or only the files with some words in their names; gives the result of each test. */
const runVitest = async (projects, env, files) => {
  const folder = mkdtempSync(join(tmpdir(), 'quorvelane-report-'));
  const report = join(folder, 'report.json');
  const filter = [...projects.map((project) => `--project=${project}`), ...files];
  const reporters = ['--reporter=default', '--reporter=json', `--outputFile.json=${report}`];
  const hasFailed = await run('npx', ['vitest', 'run', ...filter, ...reporters], { env, show: true }).then(
    () => false,
    () => true,
  );
  const results = readReport(report).flatMap(resultsOf);
  rmSync(folder, { recursive: true });
  const isExplained = !hasFailed || results.some(({ isPassed }) => !isPassed);
  return isExplained ? results : [...results, { file: NOWHERE, name: NOWHERE, isPassed: false }];
};

const isFailed = ({ isPassed }) => !isPassed;

const count = (results, repeated = []) => {
  const failures = results.filter(isFailed);
  return { passed: results.length - failures.length, failed: failures.length, failures, repeated };
};

export const runTests = async (projects, env, files) => count(await runVitest(projects, env, files));

/**
 * Runs what failed once more, with its whole file: tests of a file build on each other. Only what fails twice counts
 * as failed; `repeated` names what failed once.
 */
export const runTestsTwice = async (projects, env, files) => {
  const first = await runVitest(projects, env, files);
  const failures = new Set(first.filter(isFailed).map(({ name }) => name));
  if (failures.size === 0) return count(first);

  const broken = new Set(first.filter(isFailed).map(({ file }) => file));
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
  const failedOnce = [...failures, ...second.filter(isFailed).map(({ name }) => name)];
  return count(
    results,
    [...new Set(failedOnce)].filter((name) => !red.has(name)),
  );
};
