/*
 * Checks the defaults behind scheduling and how they are overridden: the parts of the day, what is
 * taken into account, and the rules with their severities.
 */
import { expect, it } from 'vitest';
import { DAY_PERIOD_LABEL, DAY_PERIODS, dayPeriodMinutes } from './dayPeriods';
import { defaultRuleConfig, isRuleEnabled, resolvedSeverity, resolveRuleConfig } from './ruleConfig';
import { DEFAULT_CONSIDERATIONS, defaultSchedulingConfig } from './schedulingConfig';

it('divides the day from four o’clock to midnight', () => {
  expect(dayPeriodMinutes('dawn')).toEqual({ start: 240, end: 360 });
  expect(dayPeriodMinutes('night')).toEqual({ start: 1200, end: 1440 });
  // Each period must begin at the hour at which the one before it ends, so the list has to stay in
  // order, without gaps or overlaps.
  expect(DAY_PERIODS.slice(1).map(({ startHour }) => startHour)).toEqual(
    DAY_PERIODS.slice(0, -1).map(({ endHour }) => endHour),
  );
  expect(DAY_PERIOD_LABEL.afternoon).toBe('العصر');
});

it('returns default settings that can be changed without changing those of others', () => {
  defaultSchedulingConfig().considerations.prayerTimes = true;
  expect(defaultSchedulingConfig().considerations).toEqual(DEFAULT_CONSIDERATIONS);
  expect(DEFAULT_CONSIDERATIONS.prayerTimes).toBe(false);
});

it('lays the later rules over the earlier ones, field by field', () => {
  expect(resolveRuleConfig()).toEqual(defaultRuleConfig());
  // A field that a later layer leaves out keeps its earlier value, and a rule given as `undefined`
  // keeps its default.
  const config = resolveRuleConfig(
    { past_time: { enabled: false }, prayer_time: { severity: 'warn' } },
    { past_time: { severity: 'block' }, prayer_time: { severity: 'block' }, chair_conflict: undefined },
  );
  expect(config).toEqual({
    ...defaultRuleConfig(),
    past_time: { enabled: false, severity: 'block' },
    prayer_time: { enabled: true, severity: 'block' },
  });
  // A rule that is missing from the settings counts as enabled and takes the severity passed as
  // fallback.
  expect([isRuleEnabled(config, 'past_time'), isRuleEnabled({}, 'past_time')]).toEqual([false, true]);
  expect([resolvedSeverity(config, 'past_time', 'warn'), resolvedSeverity({}, 'past_time', 'warn')]).toEqual([
    'block',
    'warn',
  ]);
});
