import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { relative } from 'node:path';
import { root } from './run.mjs';

const tell = ({ stack, message, VITEST_TEST_PATH: path }) =>
  [stack ?? message, path && `While ${relative(root, path)} ran.`].filter(Boolean).join('\n');

const ENDED = ['passed', 'failed', 'skipped'];

/**
 * Leaves the results of a run in the file that `TEST_REPORT` names: those of all tests, and what failed in a file but
 * in none of its tests. `errors` tells what broke the run itself.
 */
export default class ReportTests {
  onTestRunStart(specifications) {
    this.paths = specifications.map(({ moduleId }) => moduleId);
  }

  onTestRunEnd(modules, unhandled) {
    const blocked = `${process.env.TEST_REPORT}.blocked`;
    const errors = [existsSync(blocked) ? readFileSync(blocked, 'utf8') : '', ...unhandled.map(tell)].join('\n');
    const resultsOf = (path) => {
      const file = relative(root, path);
      const module = modules.find(({ moduleId }) => moduleId === path);
      const results = [...(module?.children.allTests() ?? [])]
        .filter((test) => ['passed', 'failed'].includes(test.result().state))
        .map((test) => ({
          file,
          name: `${file}: ${test.fullName}`,
          isPassed: test.result().state === 'passed',
          reason: (test.result().errors ?? []).map(tell).join('\n'),
        }));
      const failure = { file, name: file, isPassed: false };
      if (!ENDED.includes(module?.state()))
        return [...results, { ...failure, isCutOff: true, reason: `Its process ended before it did.\n${errors}` }];
      // A hook such as `beforeAll` can fail, too, and belongs to no test.
      const isBroken = module.state() === 'failed' && results.every(({ isPassed }) => isPassed);
      return isBroken ? [...results, { ...failure, reason: module.errors().map(tell).join('\n') }] : results;
    };
    writeFileSync(process.env.TEST_REPORT, JSON.stringify({ results: this.paths.flatMap(resultsOf), errors }));
  }
}
