/*
 * Runs a passive checkpoint for each message and answers with the log's length in pages.
 */
import { parentPort, workerData } from 'node:worker_threads';
import Database from 'better-sqlite3';

const sqlite = new Database(workerData);
parentPort.on('message', () => {
  const [{ log }] = sqlite.pragma('wal_checkpoint(PASSIVE)');
  parentPort.postMessage(log);
});
