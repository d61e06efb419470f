import { appendFileSync } from 'node:fs';
import { Session } from 'node:inspector';
import { setInterval } from 'node:timers';
import { isMainThread, Worker, workerData } from 'node:worker_threads';

/*
 * An endless loop, or an endless chain of promises, blocks the process of its test: no timer runs, and so no timeout
 * ends it. A thread beside it notices that, says where the test was, and ends the process.
 */

const LONGEST_S = 90;
const LOOKS_EVERY_MS = 50;
const LOOKS_FOR_MS = 2000;

const tellWhere = () => {
  const main = new Session();
  const files = new Map();
  const places = new Set();
  main.on('Debugger.scriptParsed', ({ params: { scriptId, url } }) => files.set(scriptId, url));
  main.on('Debugger.paused', ({ params: { callFrames } }) => {
    for (const { functionName, location } of callFrames)
      places.add(`    at ${functionName} (${files.get(location.scriptId)}:${location.lineNumber + 1})`);
    main.post('Debugger.resume');
  });
  main.connectToMainThread();
  main.post('Debugger.enable');
  setInterval(() => main.post('Debugger.pause'), LOOKS_EVERY_MS);
  setTimeout(() => {
    const text = [`A test has blocked its process for ${LONGEST_S} s. It was in:`, ...places, ''].join('\n');
    if (process.env.TEST_REPORT) appendFileSync(`${process.env.TEST_REPORT}.blocked`, text);
    else console.error(text);
    process.kill(process.pid, 'SIGKILL');
  }, LOOKS_FOR_MS);
};

const watch = (beats) => {
  let [last, seconds] = [0, 0];
  setInterval(() => {
    seconds = beats[0] === last ? seconds + 1 : 0;
    last = beats[0];
    if (seconds === LONGEST_S) tellWhere();
  }, 1000);
};

if (!isMainThread && workerData?.beats) watch(workerData.beats);
else if (!globalThis.isWatched) {
  // Tests that share a process share its thread, too.
  globalThis.isWatched = true;
  const beats = new Int32Array(new SharedArrayBuffer(4));
  const beat = () => {
    beats[0] += 1;
  };
  setInterval(beat, 500).unref();
  new Worker(new URL(import.meta.url), { workerData: { beats } }).unref();
}
