/*
 * Checks that a spent release cannot free a later holder's lock.
 */
import { expect, it } from 'vitest';
import { FileLock } from './FileLock';

it('is not freed by a second release of somebody who held it before', () => {
  const lock = new FileLock();
  const release = lock.tryAcquire('scan');
  expect(lock.tryAcquire('scan')).toBeNull();
  release?.();
  expect(lock.tryAcquire('scan')).not.toBeNull();
  // Does nothing, as this closure's own `isReleased` is already true.
  release?.();
  expect(lock.isLocked('scan')).toBe(true);
  expect(lock.size).toBe(1);
});
