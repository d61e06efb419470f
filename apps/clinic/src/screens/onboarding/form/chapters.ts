import type { OnboardingPath } from './onboardingForm';

export type OnboardingStepId =
  | 'start'
  | 'basics'
  | 'look'
  | 'clinic'
  | 'prefs'
  | 'hours'
  | 'services'
  | 'resources'
  | 'invite'
  | 'chooseClinic'
  | 'mySchedule'
  | 'devices';

/** What the member may set up in the clinic, once its rows are on the device. */
export type SetupReadiness = {
  entitlements: { chairs: boolean; expenseCategories: boolean; services: boolean };
  canEditOwnSchedule: boolean;
  /** Whether the clinic's rows did not reach the device in time. */
  timedOut: boolean;
};

export type OnboardingChapterContext = {
  path: OnboardingPath;
  /** Absent until the clinic's rows are on the device. */
  readiness?: SetupReadiness;
  joinedOrganizationIds: readonly string[];
  /** How many of the joined clinics are set up already. */
  doneCount?: number;
};

export type OnboardingStep = {
  id: OnboardingStepId;
  title: string;
  skippable?: boolean;
  /** Absent: always shown. */
  when?: (context: OnboardingChapterContext) => boolean;
};

export type OnboardingChapter = { id: string; steps: readonly OnboardingStep[] };

export const hasResourcesStep = ({ readiness }: OnboardingChapterContext) =>
  Boolean(readiness?.entitlements.chairs || readiness?.entitlements.expenseCategories);

const START: OnboardingStep = { id: 'start', title: 'البداية' };
const BASICS: OnboardingStep = { id: 'basics', title: 'بياناتك' };
const LOOK: OnboardingStep = { id: 'look', title: 'المظهر' };
const DEVICES: OnboardingStep = { id: 'devices', title: 'الأجهزة', skippable: true };

export const OWN_CHAPTERS: readonly OnboardingChapter[] = [
  { id: 'you', steps: [START, BASICS, LOOK] },
  {
    id: 'clinic',
    steps: [
      { id: 'clinic', title: 'العيادة' },
      { id: 'prefs', title: 'تفضيلات العيادة' },
    ],
  },
  {
    id: 'setup',
    steps: [
      { id: 'hours', title: 'دوام العيادة', skippable: true },
      {
        id: 'services',
        title: 'الخدمات',
        skippable: true,
        when: ({ readiness }) => readiness?.entitlements.services !== false,
      },
      { id: 'resources', title: 'الكراسي وفئات النفقات', skippable: true, when: hasResourcesStep },
    ],
  },
  { id: 'devices', steps: [DEVICES] },
];

export const INVITED_CHAPTERS: readonly OnboardingChapter[] = [
  { id: 'invite', steps: [START, { id: 'invite', title: 'الدعوة' }] },
  { id: 'you', steps: [BASICS, LOOK] },
  {
    id: 'work',
    steps: [
      { id: 'chooseClinic', title: 'العيادة', when: ({ joinedOrganizationIds }) => joinedOrganizationIds.length > 1 },
      {
        id: 'mySchedule',
        title: 'جدول العمل',
        skippable: true,
        when: ({ readiness }) => readiness?.canEditOwnSchedule === true,
      },
      DEVICES,
    ],
  },
];

export const chaptersFor = (path: OnboardingPath | '') => (path === 'invited' ? INVITED_CHAPTERS : OWN_CHAPTERS);

export const visibleChapters = (context: OnboardingChapterContext): readonly OnboardingChapter[] =>
  chaptersFor(context.path)
    .map(({ id, steps }) => ({ id, steps: steps.filter(({ when }) => when?.(context) ?? true) }))
    .filter(({ steps }) => steps.length > 0);

export type StepPosition = {
  step: OnboardingStep;
  /** From 0, as the chapters are counted; the steps are counted from 1. */
  chapterIndex: number;
  chapterCount: number;
  stepNumber: number;
  stepCount: number;
};

/**
 * A step's position, for the progress indicator. The last chapter counts once for each joined clinic, so that the
 * indicator never moves back when the next clinic is set up.
 */
export const stepPosition = (context: OnboardingChapterContext, id: OnboardingStepId): StepPosition | null => {
  const { joinedOrganizationIds, doneCount = 0 } = context;
  const first = visibleChapters(context);
  const last = first.at(-1);
  const chapters = [...first, ...joinedOrganizationIds.slice(1).flatMap(() => last ?? [])];
  for (const [chapterIndex, { steps }] of chapters.entries()) {
    const index = steps.findIndex((step) => step.id === id);
    const step = steps[index];
    if (!step) continue;
    return {
      step,
      chapterIndex: steps === last?.steps ? chapterIndex + doneCount : chapterIndex,
      chapterCount: chapters.length,
      stepNumber: index + 1,
      stepCount: steps.length,
    };
  }
  return null;
};

type WaitReason = 'resolving' | 'creating' | 'ready' | 'finishing';
type PathPosition = OnboardingStepId | 'creating' | 'ready';

/** How far the user has come in the first steps. */
export type OnboardingFlowState =
  'start' | 'resolving' | 'finishing' | 'done' | { own: PathPosition } | { invited: PathPosition };

export type OnboardingScreen = { kind: 'step'; step: OnboardingStepId } | { kind: 'wait'; reason: WaitReason };

export const screenFor = (state: OnboardingFlowState): OnboardingScreen => {
  if (state === 'start') return { kind: 'step', step: 'start' };
  if (state === 'finishing' || state === 'done') return { kind: 'wait', reason: 'finishing' };
  const position = typeof state === 'object' ? (Object.values(state)[0] as PathPosition | undefined) : undefined;
  if (!position) return { kind: 'wait', reason: 'resolving' };
  if (position === 'creating' || position === 'ready') return { kind: 'wait', reason: position };
  return { kind: 'step', step: position };
};
