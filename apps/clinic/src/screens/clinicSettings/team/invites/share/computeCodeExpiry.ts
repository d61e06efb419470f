import { MINUTE_MS } from '@quorvelane/domain/durations';
import { INVITE_CODE_TTL_MS } from '@quorvelane/domain/teamPolicies';
import { sayCount } from '#/utils/sayCount';

/** The time for which a code is still valid. */
export type CodeExpiry = {
  hours: number;
  /** The minutes after the full hours. */
  minutes: number;
  /** All minutes, rounded up. */
  totalMinutes: number;
  /** The share of a new code's lifetime that is left, from 0 to 1. */
  fractionLeft: number;
  isExpired: boolean;
};

const EXPIRED: CodeExpiry = { hours: 0, minutes: 0, totalMinutes: 0, fractionLeft: 0, isExpired: true };

export const computeCodeExpiry = (expiresAt: Date | string | null | undefined, now: number): CodeExpiry => {
  const left = new Date(expiresAt ?? '').getTime() - now;
  if (!(left > 0)) return EXPIRED;
  const totalMinutes = Math.ceil(left / MINUTE_MS);
  return {
    hours: Math.floor(totalMinutes / 60),
    minutes: totalMinutes % 60,
    totalMinutes,
    fractionLeft: Math.min(1, left / INVITE_CODE_TTL_MS),
    isExpired: false,
  };
};

const HOURS = { one: 'ساعة', two: 'ساعتين', few: 'ساعات', many: 'ساعة', other: 'ساعة' };
const MINUTES = { one: 'دقيقة', two: 'دقيقتين', few: 'دقائق', many: 'دقيقة', other: 'دقيقة' };

export const formatCodeTimeLeft = (
  { hours, minutes }: Pick<CodeExpiry, 'hours' | 'minutes'>,
  formatNumber: (count: number) => string,
): string =>
  [hours > 0 && sayCount(hours, HOURS, formatNumber), minutes > 0 && sayCount(minutes, MINUTES, formatNumber)]
    .filter(Boolean)
    .join(' و');
