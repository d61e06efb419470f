import { DAY_MS } from '@quorvelane/domain/durations';

const LATELY_MS = 14 * DAY_MS;

/** Anybody can open an account or a clinic, and have it write to strangers: for two weeks it may do less of that. */
export const beganLately = ({ created_at }: { created_at: string | null }, now = Date.now()): boolean =>
  now - Date.parse(created_at ?? '') < LATELY_MS;
