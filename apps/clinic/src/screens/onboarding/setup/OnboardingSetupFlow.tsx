/*
 * Leads a user through setting up one or more clinics, from stored progress to the page that opens
 * at the end. The outer component waits for that progress and redirects if these clinics are
 * already over; the inner one picks a screen from it at each render. That is the choice of a
 * clinic, a step inside the shell, or a hub. Steps save through a handle they register and report
 * back through `onSaved`, which moves the place on. The hub either ends the first steps or, for
 * members, passes to the next clinic.
 */
import { useQuery } from '@tanstack/react-query';
import { type Href, Redirect } from 'expo-router';
import { type ReactNode, useCallback, useRef, useState } from 'react';
import { useAskAndSignOut } from '#/components/signOut/useAskAndSignOut';
import { useLocale } from '#/library/locale/LocaleProvider';
import { useTRPC } from '#/library/signedIn/useTRPC';
import { useNullableOrganization } from '#/library/user/organizationContext';
import { useReaderGender } from '#/library/user/useReaderGender';
import { useNullableUser } from '#/library/user/userContext';
import { nextClinicButtonLabel } from '#/records/team/nextClinicButtonLabel';
import { type OnboardingChapterContext, type OnboardingStepId, stepPosition } from '../form/chapters';
import { OnboardingShell } from '../shell/OnboardingShell';
import { OnboardingWait } from '../shell/OnboardingWait';
import { ChooseClinicStep } from '../steps/ChooseClinicStep';
import { DevicesStep } from '../steps/DevicesStep';
import { HoursStep, MyScheduleStep } from '../steps/HoursStep';
import { ResourcesStep } from '../steps/ResourcesStep';
import { ServicesPresetStep, type StepFooter } from '../steps/ServicesPresetStep';
import { ClinicOnItsWay, ClinicToOpen } from './ClinicOnItsWay';
import { MemberHub, OwnerHub } from './hubs';
import { type OnboardingResume, organizationIdsOf } from './onboardingResume';
import { resourcesDrafts } from './resourcesDrafts';
import {
  beginWith,
  hasEndedWith,
  type SetupPlace,
  type StoredProgress,
  setupStepsOf,
  standingAt,
  stepAfter,
  stepBefore,
} from './setupProgress';
import { completeMembership, useFinishOnboarding } from './useFinishOnboarding';
import { useSetupProgress, useStoredProgress } from './useSetupProgress';
import { useSetupReadiness } from './useSetupReadiness';

/**
 * What a step offers to the shell's Next button. The result of `submit` isn't read: a step tells
 * of its success by calling `onSaved`.
 */
type StepHandle = { submit: () => unknown };

/**
 * `start` is excluded because it names no clinic, so the caller has to deal with it first.
 */
type Props = { resume: Exclude<OnboardingResume, { at: 'start' }> };

/** Sets up a new clinic step by step, then opens the application. Every step can be skipped. */
export function OnboardingSetupFlow({ resume }: Props) {
  const stored = useStoredProgress();
  const { onboardingCompleted } = useNullableUser();
  // Undefined means that the progress is still being read; null is a valid answer and begins
  // afresh.
  if (stored === undefined) return <OnboardingWait message="نُجهّز بيانات العيادة…" />;
  // Both conditions count: a user who has completed onboarding with clinic "a" still gets the
  // steps when the address names only "b".
  if (onboardingCompleted && hasEndedWith(organizationIdsOf(resume), stored)) return <Redirect href="/" />;
  return <Steps resume={resume} stored={stored} />;
}

function Steps({ resume, stored }: Props & { stored: StoredProgress | null }) {
  const path = resume.at === 'own.ready' ? 'own' : 'invited';
  const organizationIds = organizationIdsOf(resume);
  // `move` takes just the fields that change. `organizationId` is null while one of several
  // clinics is still to be chosen.
  const [{ organizationId, place, doneIds }, move] = useSetupProgress(() => beginWith(organizationIds, stored));
  const readiness = useSetupReadiness(organizationId);
  const selected = useNullableOrganization();
  const { numberFormatter } = useLocale();
  const gender = useGivenGender();
  const signOut = useAskAndSignOut({ isOnlyWayOut: true });
  const finishOnboarding = useFinishOnboarding(gender);
  const [isFinishing, setIsFinishing] = useState(false);
  // The page picked in the hub before the clinic was on this device. While it is set, a waiting
  // screen replaces the hub.
  const [awaitedTarget, setAwaitedTarget] = useState<Href | null>(null);
  const [error, setError] = useState<string | null>(null);
  const [isSaving, setIsSaving] = useState(false);
  // Wording and state of the Next button as the services step reports them; null leaves the
  // shell's defaults.
  const [footer, setFooter] = useState<StepFooter | null>(null);
  const handle = useRef<StepHandle>(null);
  const [canSave, setCanSave] = useState(false);
  // Keeps its identity between renders, because it sets state: a new function each time could make
  // a step register its handle again and again. The ref serves `save`, while `canSave` makes the
  // button follow.
  const handleRef = useCallback((given: StepHandle | null) => {
    handle.current = given;
    setCanSave(given !== null);
  }, []);
  // A ref and not state, since `save` reads it after an await, when its closure would still hold
  // the old state.
  const hasMoved = useRef(false);

  const clinicOf = (id: string | null) => selected.allOrganizations.find((clinic) => clinic.id === id);
  const { data: serverState } = useQuery(useTRPC().onboarding.state.queryOptions());
  // The server also names clinics whose rows aren't on this device yet.
  const nameOf = (id: string) =>
    clinicOf(id)?.name ?? serverState?.memberships.find((one) => one.organizationId === id)?.name ?? null;
  // Clinics left after the current one: with a, b and c joined, a done and b open, this is just c.
  const openIds = organizationIds.filter((id) => !doneIds.includes(id) && id !== organizationId);

  // Stands below the hooks, which have to run in the same order at each render. After a success
  // `isFinishing` stays true, so the hub doesn't flash up before the new page.
  if (isFinishing) return <OnboardingWait message="نفتح العيادة…" />;

  const context: OnboardingChapterContext = {
    path,
    readiness,
    joinedOrganizationIds: organizationIds,
    doneCount: doneIds.length,
  };
  const frame = { gender, onSignOut: signOut };

  // Comes before the check of `readiness`, which belongs to a chosen clinic and can't be awaited
  // here.
  if (!organizationId) {
    const clinics = organizationIds.map((id) => ({
      id,
      name: nameOf(id) ?? 'عيادة لم تصل بياناتها بعد',
      completed: doneIds.includes(id),
    }));
    return (
      <OnboardingShell {...frame} indicator={indicatorOf(context, 'chooseClinic')}>
        <ChooseClinicStep
          clinics={clinics}
          gender={gender}
          onChoose={(id) => move({ organizationId: id, place: 'hours' })}
        />
      </OnboardingShell>
    );
  }
  // The rights in `readiness` decide which steps there are, so no place is worked out without
  // them.
  if (!readiness) return <OnboardingWait message="نُجهّز بيانات العيادة…" />;

  const steps = setupStepsOf(context);
  // The stored place may not be among the steps. Choosing a clinic stores "hours" even for a
  // member who has only "mySchedule" and "devices"; this turns it into "mySchedule".
  const step = standingAt(place, steps);
  // Another clinic may be open until this one has arrived.
  const hasArrived = selected.organizationId === organizationId;

  if (step === 'hub') {
    // Clears the awaited target first, so that a failure leads back to the hub, where the error is
    // shown, and not to the waiting screen.
    const finish = async (target: Href) => {
      setAwaitedTarget(null);
      setError(null);
      setIsFinishing(true);
      try {
        await finishOnboarding({ organizationId, target });
      } catch (failure) {
        setError((failure as Error).message);
        setIsFinishing(false);
      }
    };
    // Going back drops the target and shows the hub again; otherwise `finish` runs with the
    // remembered target once `ClinicToOpen` calls `onOver`.
    if (awaitedTarget) {
      return (
        <OnboardingShell {...frame} onBack={() => setAwaitedTarget(null)}>
          <ClinicToOpen
            organizationId={organizationId}
            hasArrived={hasArrived}
            onOver={() => void finish(awaitedTarget)}
          />
        </OnboardingShell>
      );
    }
    // Finishes at once if the clinic is the selected one, or else remembers the target and waits.
    const open = (target: Href) => (hasArrived ? void finish(target) : setAwaitedTarget(target));
    const hub = { ...frame, onFinish: open, error };
    if (path === 'own') return <OwnerHub {...hub} />;
    const clinic = clinicOf(organizationId);
    // The server call isn't awaited: it logs a failure and resolves to false, so it neither holds
    // up the next clinic nor rejects.
    const continueNext = () => {
      void completeMembership(organizationId);
      // With one clinic left, its steps begin directly. With two or more, `organizationId` becomes
      // null and the user chooses again.
      const [next = null, ...others] = openIds;
      const hasChoice = others.length > 0;
      move({
        doneIds: [...doneIds, organizationId],
        organizationId: hasChoice ? null : next,
        place: hasChoice ? 'chooseClinic' : 'hours',
      });
    };
    return (
      <MemberHub
        {...hub}
        role={clinic?.roles.includes('doctor') ? 'doctor' : 'assistant'}
        organizationName={nameOf(organizationId) ?? 'العيادة'}
        nextClinicLabel={nextClinicButtonLabel(
          openIds.map((id) => ({ name: nameOf(id) })),
          numberFormatter.format,
        )}
        onContinueNext={continueNext}
      />
    );
  }

  // The footer belongs to the step being left, so it is cleared before the next one can set its
  // own.
  const goTo = (next: SetupPlace) => {
    hasMoved.current = true;
    setFooter(null);
    move({ place: next });
  };
  const goOn = () => goTo(stepAfter(step, steps));
  // Tells the shell whether saving led to another step. The flag is reset first, and `goTo` sets
  // it if the step calls `onSaved` while `submit` runs.
  const save = async () => {
    hasMoved.current = false;
    setIsSaving(true);
    try {
      await handle.current?.submit();
    } finally {
      // Also runs when `submit` throws, so the buttons don't stay busy; the error itself goes on
      // to the caller.
      setIsSaving(false);
    }
    // False if the step kept its place, for example because it didn't call `onSaved`.
    return hasMoved.current;
  };

  // Undefined at the first step, which therefore gets no `onBack`.
  const previous = stepBefore(step, steps);
  // Devices can be shown without the clinic's data. The other steps wait for it, and as no handle
  // is registered meanwhile, Next is disabled while skipping still works.
  const isAwaited = step !== 'devices' && !hasArrived;
  const body = { organizationId, handleRef, onSaved: goOn, gender };
  // Functions, so that only the current step's element is created. A step without an entry renders
  // nothing.
  const bodies: Partial<Record<OnboardingStepId, () => ReactNode>> = {
    hours: () => <HoursStep organizationId={organizationId} handleRef={handleRef} onSaved={goOn} />,
    mySchedule: () => <MyScheduleStep {...body} />,
    services: () => <ServicesPresetStep {...body} onFooterChange={setFooter} />,
    resources: () => (
      <ResourcesStep
        {...body}
        showChairs={readiness.entitlements.chairs}
        showExpenseCategories={readiness.entitlements.expenseCategories}
        drafts={resourcesDrafts}
        formatNumber={numberFormatter.format}
      />
    ),
    devices: () => <DevicesStep gender={gender} />,
  };
  // Skipping moves on without saving. The devices step takes the same way for Next, since it
  // registers no handle.
  return (
    <OnboardingShell
      {...frame}
      indicator={indicatorOf(context, step)}
      onBack={previous && (() => goTo(previous))}
      onSkip={goOn}
      onNext={step === 'devices' ? goOn : save}
      nextLabel={isAwaited ? undefined : footer?.nextLabel}
      isNextDisabled={(step !== 'devices' && !canSave) || footer?.isNextDisabled}
      isBusy={isSaving || footer?.busy}
    >
      {isAwaited ? <ClinicOnItsWay /> : bodies[step]?.()}
    </OnboardingShell>
  );
}

/** The user's gender. It was entered just now, and may reach the device only with the clinic: the server knows it. */
const useGivenGender = () => {
  const known = useReaderGender();
  // Asked only while the device doesn't know the gender, and anew at each mount, as a cached
  // profile may be older than the answer just given. A failure isn't retried and leaves null.
  const { data } = useQuery(
    useTRPC().profile.get.queryOptions(undefined, { enabled: known === null, refetchOnMount: 'always', retry: false }),
  );
  return known ?? data?.gender ?? null;
};

const indicatorOf = (context: OnboardingChapterContext, id: OnboardingStepId) => {
  // Without a position, the falsy value is passed on and no title is read.
  const position = stepPosition(context, id);
  return position && { ...position, title: position.step.title };
};
