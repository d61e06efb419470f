/*
 * Runs one statement over a fake writer and two fake readers and checks that each connection gets
 * it once, the writer first.
 */
import type { LockContext } from '@powersync/common';
import { expect, it } from 'vitest';
import { onEachConnection } from './onEachConnection';

type Work<T> = (tx: LockContext) => Promise<T>;

it('reaches every connection, though the engine lends whichever is free', async () => {
  const told: string[] = [];
  const connect = (name: string) => ({ execute: async (sql: string) => told.push(`${name}: ${sql}`) });
  const free = [connect('first reader'), connect('second reader')];
  const readLock = async <T>(work: Work<T>) => {
    const reader = free.shift() as (typeof free)[number];
    try {
      return await work(reader as unknown as LockContext);
    } finally {
      // A released reader goes to the front and is lent next: if it were released before the other
      // was asked for, it would be told twice.
      free.unshift(reader);
    }
  };
  const writeLock = <T>(work: Work<T>) => work(connect('writer') as unknown as LockContext);
  await onEachConnection({ readLock, writeLock }, 2)('less');
  expect(told).toEqual(['writer: less', 'first reader: less', 'second reader: less']);
});
