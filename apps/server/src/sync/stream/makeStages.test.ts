/*
 * Checks which buckets share a stage and which stay put later. Expected numbers count down from a
 * priority's last stage, because stages are filled from the end, oldest first.
 */
import { lastStageOf } from '@quorvelane/domain/syncStages';
import { expect, it } from 'vitest';
import type { Bucket } from './checkpoints.ts';
import { makeStages } from './makeStages.ts';

const bucket = (name: string, priority: number, operations: number, year: number | null = null, bytes = 0): Bucket => ({
  id: 0,
  name,
  scope: name,
  audience: 'members',
  priority,
  year,
  checksum: 0,
  operations,
  bytes,
  lastOperation: operations,
});

const stagesOf = (inStages: ReturnType<typeof makeStages>, ...buckets: Bucket[]) =>
  Object.fromEntries(inStages(buckets).map(({ name, priority }) => [name, priority]));

it('cuts a long download into stages, newest first, and never moves a bucket that the device knows', () => {
  const inStages = makeStages();
  const last = lastStageOf(3);
  const visits = [2022, 2023, 2024, 2025].map((year) => bucket(`${year}`, 3, 8000, year));
  const known = { 2022: last, 2023: last, 2024: last - 1, 2025: last - 1 };
  // 2022 and 2023 fill the limit of 16000 exactly; 2024 would make it 24000, so it opens the stage
  // before.
  expect(stagesOf(inStages, ...visits)).toEqual(known);

  const grown = visits.map((visit) => ({ ...visit, operations: 90_000 }));
  // After the first call no earlier stage is opened, so even the newest year lands in the last
  // one.
  expect(stagesOf(inStages, ...grown, bucket('new', 3, 150_000, 2026))).toEqual({ ...known, new: last });
});

it('brings the clinic itself with the newest patients, before the others', () => {
  const last = lastStageOf(1);
  const patients = [2024, 2025, 2026].map((year) => bucket(`${year}`, 1, 6000, year));
  const stages = stagesOf(makeStages(), bucket('clinic', 1, 100), ...patients);
  // Two years make 12000, above 8000, so each gets its own stage; the clinic's 100 still fit
  // beside 2026.
  expect(stages).toEqual({ 2024: last, 2025: last - 1, 2026: last - 2, clinic: last - 2 });
});

it('counts a row by its size, too', () => {
  const last = lastStageOf(4);
  // Each month weighs 5,000,000 / 1000 = 5000 instead of 600, so two exceed 8000.
  const pictures = [202511, 202512, 202601].map((month) => bucket(`${month}`, 4, 600, month, 5_000_000));
  expect(stagesOf(makeStages(), ...pictures)).toEqual({ 202511: last, 202512: last - 1, 202601: last - 2 });
});

it('gets by with the stages that a priority has, however large the clinic', () => {
  const buckets = Array.from({ length: 1000 }, (_, index) => bucket(`${index}`, 2, 15_000, index));
  const stages = Object.values(stagesOf(makeStages(), ...buckets));
  // With a limit of 16000, each bucket would need its own stage; the limit grows with the total
  // instead.
  expect(Math.min(...stages)).toBeGreaterThan(lastStageOf(1));
  expect(new Set(stages).size).toBeGreaterThan(40);
});
