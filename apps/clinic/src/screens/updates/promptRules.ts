import { HOUR_MS, MINUTE_MS } from '@quorvelane/domain/durations';
import {
  hasUpdateFailed,
  installableResult,
  type UpdateResult,
  type UpdateState,
} from '#/library/installOrUpdate/updateState';

export const RECOMMENDED_PROMPT_SNOOZE_MS = 6 * HOUR_MS;
export const REQUIRED_RECHECK_INTERVAL_MS = 15 * MINUTE_MS;
export const REQUIRED_RECHECK_RETRY_MS = 60_000;

/** Which update was put off, and when. */
export type Snooze = { key: string; at: number };

/** Identifies an update, so that the next one prompts again. */
export const updateKey = ({ type, id, apk, message }: UpdateResult): string =>
  `${type}:${id ?? apk?.versionCode ?? message ?? '?'}`;

export const isSnoozed = (result: UpdateResult, snooze: Snooze | null, now: number): boolean =>
  snooze?.key === updateKey(result) && now - snooze.at < RECOMMENDED_PROMPT_SNOOZE_MS;

/** The more checks have failed one after the other, the longer the pause before the next. */
export const requiredRecheckDelay = (failures: number): number =>
  failures <= 0
    ? REQUIRED_RECHECK_INTERVAL_MS
    : Math.min(REQUIRED_RECHECK_RETRY_MS * 2 ** (failures - 1), REQUIRED_RECHECK_INTERVAL_MS);

export const isFailedCheck = (state: UpdateState | null): boolean =>
  state !== null && (hasUpdateFailed(state) || ('incomplete' in state && state.incomplete === true));

/** Whether the last check can be trusted that no update is required any more. */
const hasSettledWell = (state: UpdateState): boolean => {
  if (state.state === 'idle') return true;
  if (state.state !== 'done' && state.state !== 'check_for_updates_done') return false;
  return !state.incomplete || (state.policyFresh === true && !state.policyRequired);
};

/** Whether the update is still required: it stays so until a check succeeds and says otherwise. */
export const staysRequired = (wasRequired: boolean, state: UpdateState): boolean =>
  installableResult(state)?.level === 'required' || (wasRequired && !hasSettledWell(state));
