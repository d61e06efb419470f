// Node starts no worker from TypeScript: this one learns to read it first.
import { parentPort, workerData } from 'node:worker_threads';
import { register } from 'tsx/esm/api';

register();
const { writeCopy } = await import('./writeCopy.ts');
parentPort.postMessage(writeCopy(workerData));
