/*
 * Pins down which onboarding steps are visible, where each stands in the progress indicator, and
 * which screen belongs to each flow state. The contexts are built by hand, with readiness left out
 * to stand for rows that have not arrived yet. Titles are not compared, just ids and numbers.
 */
import { expect, it } from 'vitest';
import { type OnboardingFlowState, type SetupReadiness, screenFor, stepPosition, visibleChapters } from './chapters';

/**
 * All rights are off unless a test turns them on.
 */
const readiness = (entitlements: Partial<SetupReadiness['entitlements']>, canEditOwnSchedule = false) => ({
  entitlements: { services: false, chairs: false, expenseCategories: false, ...entitlements },
  canEditOwnSchedule,
  timedOut: false,
});
/**
 * Gives one string per visible chapter, so that a single comparison covers grouping, order and
 * hidden chapters.
 */
const stepsOf = (context: Parameters<typeof visibleChapters>[0]) =>
  visibleChapters(context).map(({ steps }) => steps.map(({ id }) => id).join(' '));

it('shows the steps for which the member has the rights, as far as those are known', () => {
  const own = { path: 'own', joinedOrganizationIds: [] } as const;
  const before = ['start basics look', 'clinic prefs'];
  // Without readiness, services shows because its condition only hides it on an explicit false,
  // while resources needs a right that is true.
  expect(stepsOf(own)).toEqual([...before, 'hours services', 'devices']);
  expect(stepsOf({ ...own, readiness: readiness({}) })).toEqual([...before, 'hours', 'devices']);
  expect(stepsOf({ ...own, readiness: readiness({ services: true, chairs: true }) })).toEqual([
    ...before,
    'hours services resources',
    'devices',
  ]);
  const invited = { path: 'invited', joinedOrganizationIds: ['a'] } as const;
  expect(stepsOf(invited)).toEqual(['start invite', 'basics look', 'devices']);
  // A second clinic brings in chooseClinic, and the right to edit one's own schedule brings in
  // mySchedule.
  expect(stepsOf({ ...invited, joinedOrganizationIds: ['a', 'b'], readiness: readiness({}, true) })).toEqual([
    'start invite',
    'basics look',
    'chooseClinic mySchedule devices',
  ]);
});

it('counts chapters from 0 and steps from 1', () => {
  const context = { path: 'invited', joinedOrganizationIds: ['a'] } as const;
  expect(stepPosition(context, 'devices')).toMatchObject({
    chapterIndex: 2,
    chapterCount: 3,
    stepNumber: 1,
    stepCount: 1,
  });
  // With one clinic the step is filtered out, so it has no position.
  expect(stepPosition(context, 'chooseClinic')).toBeNull();
});

it('never moves the progress back while several clinics are set up', () => {
  const context = { path: 'invited', joinedOrganizationIds: ['a', 'b'], readiness: readiness({}, true) } as const;
  // With two clinics there are four chapters, the last one repeated. The values run 0.5, 1, 1.5,
  // 2, 2.33, 2.67, 3, and with one clinic done 3.67 and 4, which equals the chapter count.
  const way = [
    ...(['start', 'invite', 'basics', 'look', 'chooseClinic', 'mySchedule', 'devices'] as const).map((id) =>
      stepPosition(context, id),
    ),
    ...(['mySchedule', 'devices'] as const).map((id) => stepPosition({ ...context, doneCount: 1 }, id)),
  ].map((position) => position && position.chapterIndex + position.stepNumber / position.stepCount);
  expect(way).toEqual([...way].sort((one, other) => Number(one) - Number(other)));
  expect(way.at(-1)).toBe(stepPosition(context, 'start')?.chapterCount);
});

it.each<[OnboardingFlowState, object]>([
  ['start', { kind: 'step', step: 'start' }],
  [{ invited: 'chooseClinic' }, { kind: 'step', step: 'chooseClinic' }],
  [{ own: 'creating' }, { kind: 'wait', reason: 'creating' }],
  ['done', { kind: 'wait', reason: 'finishing' }],
  [{} as never, { kind: 'wait', reason: 'resolving' }],
])('knows what to show at %j', (state, screen) => expect(screenFor(state)).toEqual(screen));
