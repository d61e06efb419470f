import { lastStageOf } from '@quorvelane/domain/syncStages';
import { expect, it } from 'vitest';
import type { Bucket } from './checkpoints.ts';
import { makeStages } from './makeStages.ts';

const bucket = (name: string, priority: number, operations: number, year: number | null = null): Bucket => ({
  id: 0,
  name,
  audience: 'members',
  priority,
  year,
  checksum: 0,
  operations,
  lastOperation: operations,
});

it('cuts a long download into stages, newest first, and never moves a bucket that the device knows', () => {
  const inStages = makeStages();
  const stagesOf = (...buckets: Bucket[]) =>
    Object.fromEntries(inStages(buckets).map(({ name, priority }) => [name, priority]));
  const last = lastStageOf(3);

  const patients = bucket('patients', 1, 150_000);
  const visits = [2022, 2023, 2024, 2025].map((year) => bucket(`${year}`, 3, 40_000, year));
  const known = { patients: lastStageOf(1), 2022: last, 2023: last, 2024: last - 1, 2025: last - 1 };
  expect(stagesOf(patients, ...visits)).toEqual(known);

  const grown = visits.map((visit) => ({ ...visit, operations: 90_000 }));
  expect(stagesOf(patients, ...grown, bucket('new', 3, 150_000, 2026))).toEqual({ ...known, new: last });
});
