/*
 * Takes a new user through the first questions and ends by handing the clinics to be set up next
 * to its caller. One form holds the answers of all steps. The list of steps follows from the
 * chosen path, the joined clinics and the sketch, and the shown step is picked from that list.
 * Going on validates the step, then opens the next one or, after the last, saves the profile and
 * creates the user's own clinic if needed. The invitation step submits itself through a ref
 * instead and comes back through join. A stored draft follows the state until the handoff deletes
 * it.
 */
import { spokenGenderOf } from '@quorvelane/domain/spokenGender';
import { useStore } from '@tanstack/react-form';
import { type ReactNode, useCallback, useEffect, useRef, useState } from 'react';
import { View } from 'react-native';
import { ThemedErrorBoundary } from '#/components/boundaries/ThemedSuspenseAndErrorBoundary';
import { firstErrorMessage } from '#/components/forms/appForm/FieldShell';
import { lazyContent } from '#/components/lazyPart';
import { useAskAndSignOut } from '#/components/signOut/useAskAndSignOut';
import { trpc } from '#/library/api/trpc';
import { timeZone } from '#/library/environment/environment';
import { usePluralFormatting } from '#/library/locale/usePluralFormatting';
import { createLogger } from '#/library/logging/createLogger';
import { useSupabaseSession } from '#/library/session/useSupabaseSession';
import { useNullableUser } from '#/library/user/userContext';
import { settleWithin } from '#/utils/settleWithin';
import { type OnboardingStepId, stepPosition } from '../form/chapters';
import { nameFromUserMetadata } from '../form/nameFromUserMetadata';
import {
  effectiveOnboardingPath,
  type OnboardingPath,
  type OnboardingValues,
  readerGenderOf,
  useOnboardingForm,
} from '../form/onboardingForm';
import { FindInviteStep, type InviteStepState } from '../invites/FindInviteStep';
import type { JoinedClinic } from '../invites/inviteRows';
import { onboardingCopy } from '../onboardingCopy';
import type { SketchedClinic } from '../setup/resumeTargetFrom';
import { OnboardingShell } from '../shell/OnboardingShell';
import { useConfirmSignOut } from '../shell/useConfirmSignOut';
import { AppearanceStep } from '../steps/AppearanceStep';
import { BasicsStep } from '../steps/BasicsStep';
import { NoClinicNote } from '../steps/NoClinicNote';
import { type OnboardingStart, StartStep } from '../steps/StartStep';
import { StepHeading } from '../steps/StepHeading';
import { type CreateClinicAnswer, type CreateClinicInput, clinicInputOf } from './clinicInputOf';
import { placeCheckFailureMessage } from './placeCheckFailureMessage';
import { type SavedProfile, submitOnboardingProfile } from './submitOnboardingProfile';
import { useDeleteEmptyAccount } from './useDeleteEmptyAccount';
import { validateStep } from './validateStep';
import { forgetWizardDraft, keepWizardDraft, readWizardDraft } from './wizardDraft';

// Loaded on demand: these steps bring the data of all countries, which invited users don't need.
const ClinicStep = lazyContent(async () => ({ default: (await import('../steps/ClinicStep')).ClinicStep }));
const ClinicPreferencesStep = lazyContent(async () => ({
  default: (await import('../steps/ClinicPreferencesStep')).ClinicPreferencesStep,
}));

const logger = createLogger('OnboardingWizard');

/** Shorter than the limit of other requests, since the user looks at a spinner meanwhile. */
const PLACE_CHECK_LIMIT_MS = 15_000;

type WizardHandoff = { path: OnboardingPath; organizationIds: string[] };

type Props = {
  /** For a user who has joined these clinics already: only asks who they are. */
  resume?: { at: 'invited.basics'; organizationIds: readonly string[] };
  /** The clinic that was opened for the user: only asks who they are, and the rest of it. */
  sketch?: SketchedClinic;
  /**
   * A refusal comes as a resolved answer with "failed"; its reason, if there is one, is shown to
   * the user as it is.
   */
  onCreateOwnClinic: (clinic: CreateClinicInput) => Promise<CreateClinicAnswer>;
  /**
   * If this returns a promise, the wizard waits for it before it shows the next step.
   */
  onJoined: (organizationIds: string[]) => unknown;
  /** Called before an invitation is answered: from then on, clinics may arrive on the device. */
  onJoining: () => void;
  /** Called at the end of the wizard, with the clinics that are to be set up next. */
  onHandoff: (handoff: WizardHandoff) => void;
  /** Goes back from the first question. Absent for users who did not come here by themselves. */
  onLeave?: () => void;
};

/**
 * The order here is the order on the screen, and 'start' must stay first: a sketched clinic skips
 * it by position.
 */
const OWN_STEPS = ['start', 'basics', 'look', 'clinic', 'prefs'] as const;
const INVITED_STEPS = ['start', 'invite', 'basics', 'look'] as const;
/** The steps that are left once a clinic was joined: the invitation is answered. */
const JOINED_STEPS = ['basics', 'look'] as const;

/**
 * A sketch wins over joined clinics, and these win over the path. An empty path counts as 'own',
 * so a fresh wizard lists five steps before anything is chosen.
 */
const stepsFor = (path: OnboardingPath | '', hasJoined: boolean, isSketched: boolean): readonly OnboardingStepId[] => {
  if (isSketched) return OWN_STEPS.slice(1);
  return hasJoined ? JOINED_STEPS : path === 'invited' ? INVITED_STEPS : OWN_STEPS;
};

/**
 * Folds two form fields into the one choice of the first step, as the reverse of choose: an
 * assistant has the path 'invited' too, so "who" must be looked at first. An empty path becomes
 * null, which means that nothing is chosen yet.
 */
const startOf = ({ who, path }: OnboardingValues): OnboardingStart | null =>
  who === 'assistant' ? 'assistant' : path || null;

/**
 * Missing values become '', as in the form, so that submitOnboardingProfile can compare both sides
 * with === and "filled" can drop them.
 */
const profileOf = (
  profile: {
    first_name?: string | null;
    last_name?: string | null;
    gender?: string | null;
    title?: string | null;
  } | null,
): SavedProfile => ({
  firstName: profile?.first_name ?? '',
  lastName: profile?.last_name ?? '',
  gender: spokenGenderOf(profile?.gender) ?? '',
  title: (profile?.title ?? '') as SavedProfile['title'],
});

/** Leaves out empty values, so that they don't overwrite what is known from elsewhere. */
const filled = <Values extends object>(values: Values) =>
  Object.fromEntries(Object.entries(values).filter(([, value]) => value !== '')) as Partial<Values>;

/**
 * The first steps of a new user, until they have a clinic: their own, or one that they were invited to. What was typed
 * stays on the device until then.
 */
export function OnboardingWizard({
  resume,
  sketch,
  onCreateOwnClinic,
  onJoined,
  onJoining,
  onHandoff,
  onLeave,
}: Props) {
  const [session] = useSupabaseSession();
  const { profile } = useNullableUser();
  const formatting = usePluralFormatting();
  const signOut = useAskAndSignOut({ isOnlyWayOut: true });
  const deleteAccount = useDeleteEmptyAccount();

  // Read once, when the wizard opens. What is stored later never flows back into the form.
  const [draft] = useState(readWizardDraft);
  // What the server is known to hold, against which the profile is compared before it is sent. It
  // is taken from the first render only; after that, just the wizard's own reads and writes change
  // it.
  const saved = useRef<SavedProfile>(null);
  saved.current ??= profileOf(profile);
  // Fixed at the first render, since takeInvitedName compares the form with it to tell typed names
  // from prefilled ones.
  const [accountName] = useState(() => nameFromUserMetadata(session?.user.user_metadata));
  // Later entries win: the account's name, then the saved profile, then the draft, then what a
  // resumed or sketched start dictates. With a sketch named "A" and a draft that says "B", the
  // form starts with "B"; if the draft's name is empty, it starts with "A".
  const form = useOnboardingForm({
    initialValues: {
      ...accountName,
      ...filled(saved.current),
      ...draft.values,
      ...(resume && { path: 'invited' as const }),
      ...(sketch && {
        who: 'doctor' as const,
        path: 'own' as const,
        clinicName: draft.values.clinicName || sketch.name,
        clinicDescription: draft.values.clinicDescription || sketch.description,
      }),
    },
  });
  const values = useStore(form.store, (state) => state.values);
  // Follows the answers in the form rather than the saved profile, so the wording changes as soon
  // as the user picks a gender.
  const gender = readerGenderOf(values);
  const copy = onboardingCopy(gender);
  const confirmSignOut = useConfirmSignOut(signOut, gender);

  const [joined, setJoined] = useState(draft.joined);
  const [prefilledFrom, setPrefilledFrom] = useState(draft.prefilledFrom);
  // A ref, because finish needs the new id within the same call, before another render.
  const createdId = useRef(draft.createdId);
  const path = effectiveOnboardingPath(values);
  const hasJoined = Boolean(resume) || joined.length > 0;
  const steps = stepsFor(path, hasJoined, Boolean(sketch));
  const [wantedStep, setStep] = useState(draft.step);
  // Only later steps are typed in.
  const [hasGoneOn, setHasGoneOn] = useState(draft.step !== 'start');
  // The wanted step may be missing from the current list. A fresh draft wants 'start', for
  // example, but after joining a clinic the list begins with 'basics', so that is shown.
  const step = steps.includes(wantedStep) ? wantedStep : (steps[0] ?? 'start');

  const [error, setError] = useState<string | null>(null);
  const [isBusy, setIsBusy] = useState(false);
  // Once set, nothing is stored any more; otherwise a late effect could bring back the draft that
  // handOver has just deleted.
  const isDone = useRef(false);
  const [inviteState, setInviteState] = useState<InviteStepState>({ canGoOn: false, isBusy: false });
  const invite = useRef<{ submit: () => unknown }>(null);

  // Gets a new identity whenever the step, the values or the joined clinics change, which makes
  // the effect below store the draft again.
  const keep = useCallback(() => {
    if (!isDone.current) keepWizardDraft({ step, values, joined, prefilledFrom, createdId: createdId.current });
  }, [step, values, joined, prefilledFrom]);
  useEffect(keep, [keep]);

  const joinedIds = resume ? [...resume.organizationIds] : joined.map(({ id }) => id);
  const position = stepPosition({ path: path || 'own', joinedOrganizationIds: joinedIds }, step);
  // Used in both directions, forwards and back. An error belongs to the step it arose on, so it is
  // cleared first.
  const leaveFor = (next: OnboardingStepId | undefined) => {
    setError(null);
    if (!next) return;
    setStep(next);
    setHasGoneOn(true);
  };

  // Reads the form's state directly, since the values of the last render may be older. A refusal
  // is thrown, so that finish handles it in the same catch as a failed request.
  const createClinicFromValues = async () => {
    const latest = form.state.values;
    const answer = await onCreateOwnClinic(clinicInputOf(latest, timeZone));
    if ('failed' in answer) throw new Error(answer.reason ?? onboardingCopy(readerGenderOf(latest)).createClinicFailed);
    return answer;
  };

  // The order matters: first storing is switched off, then the draft is deleted, and only then
  // does the caller hear of it and may render something else.
  const handOver = (handoff: WizardHandoff) => {
    isDone.current = true;
    forgetWizardDraft();
    onHandoff(handoff);
  };

  /** Saves the user's name before the clinic is created: after that, nothing asks its owner for it again. */
  const finish = async () => {
    const isOwn = !hasJoined && path === 'own';
    const latest = form.state.values;
    try {
      await submitOnboardingProfile(latest, saved.current ?? profileOf(null));
    } catch (failure) {
      logger.warn('The profile was not saved', failure);
      setError(isOwn ? copy.createClinicFailed : copy.profileSaveFailed);
      return false;
    }
    const { firstName, lastName, title } = latest;
    // Trimmed just as it was sent. If creating the clinic fails now, the next attempt finds no
    // difference and doesn't send the profile again.
    saved.current = { firstName: firstName.trim(), lastName: lastName.trim(), gender: latest.gender, title };
    if (!isOwn) return handOver({ path: 'invited', organizationIds: joinedIds });
    try {
      // An id from an earlier attempt or from the draft skips the request, so a retry doesn't open
      // a second clinic.
      createdId.current ??= (await createClinicFromValues()).organizationId;
    } catch (failure) {
      setError((failure as Error).message);
      return false;
    }
    keep();
    handOver({ path: 'own', organizationIds: [createdId.current] });
  };

  // Runs the check of the current step and then moves on. The busy state is released in "finally",
  // so it also ends after a failed check or a throw.
  const goOn = async () => {
    setError(null);
    setIsBusy(true);
    try {
      const isRight = await validateStep(step, {
        form,
        checkPlace: (place) =>
          settleWithin(trpc.onboarding.validatePlace.query(place), PLACE_CHECK_LIMIT_MS, () => new Error('No answer')),
        onPlaceCheckFailed: (failure) =>
          setError(placeCheckFailureMessage(failure, { gender, genericFailure: copy.placeCheckFailed, formatting })),
      });
      if (!isRight) {
        // The first step gets no errors from the form, so its message is shown by the shell
        // instead.
        if (step === 'start') setError(firstErrorMessage(form.getFieldMeta('who')?.errors) ?? null);
        return false;
      }
      // Undefined on the last step, which is 'prefs' for an own clinic and 'look' otherwise; that
      // is what ends the wizard.
      const next = steps[steps.indexOf(step) + 1];
      if (!next) return await finish();
      leaveFor(next);
    } finally {
      setIsBusy(false);
    }
  };

  /** Fills in the user's name if the invitation had one. */
  const takeInvitedName = async (clinics: readonly JoinedClinic[]) => {
    // A name that the server had already stays as it is, and nothing is fetched.
    const before = saved.current;
    if (before?.firstName || before?.lastName) return;
    const invited = await trpc.profile.get.query();
    const name = { firstName: invited.firstName ?? '', lastName: invited.lastName ?? '' };
    // Set before the check for typed names, because it records what the server holds even if the
    // form keeps the user's own input.
    saved.current = { ...name, gender: invited.gender ?? '', title: (invited.title ?? '') as SavedProfile['title'] };
    const typed = form.state.values;
    // A name that came from the account doesn't count as typed. If the account says "Huda" and the
    // field still does, the invitation's name replaces it; if the user changed it to "Hoda", it
    // stays.
    const hasTyped = typed.firstName !== accountName.firstName || typed.lastName !== accountName.lastName;
    if (hasTyped || !(name.firstName || name.lastName)) return;
    // Only values that aren't empty are filled in, so a missing title or gender doesn't erase an
    // answer.
    for (const [field, value] of Object.entries(filled(saved.current))) {
      form.setFieldValue(field as keyof SavedProfile, value as never);
    }
    setPrefilledFrom(clinics[0]?.name ?? null);
  };

  // The refresh and the name are awaited together. If either fails, it is only logged and the user
  // goes on, because the invitation is already answered.
  const join = async (clinics: readonly JoinedClinic[]) => {
    const refreshed = onJoined(clinics.map(({ id }) => id));
    await Promise.all([refreshed, takeInvitedName(clinics)]).catch((failure) =>
      logger.warn('What the invitation says of its guest could not be read', failure),
    );
    // This shortens the list to the steps after joining, so there is no way back to the
    // invitation.
    setJoined(clinics);
    leaveFor('basics');
  };

  // Sets both fields each time, so no earlier choice lingers: 'own' gives doctor and own,
  // 'invited' gives doctor and invited, 'assistant' gives assistant and invited.
  const choose = (start: OnboardingStart) => {
    setError(null);
    form.setFieldValue('who', start === 'assistant' ? 'assistant' : 'doctor');
    form.setFieldValue('path', start === 'own' ? 'own' : 'invited');
  };

  // Functions rather than elements, so that only the body of the shown step is built.
  const bodies: Partial<Record<OnboardingStepId, () => ReactNode>> = {
    start: () => (
      <View className="gap-5">
        <StartStep value={startOf(values)} onChange={choose} gender={gender} />
        <NoClinicNote user={session?.user} onUseOtherAccount={hasGoneOn ? confirmSignOut : signOut} />
      </View>
    ),
    invite: () => (
      <View className="gap-4">
        <StepHeading title="دعوتك إلى العيادة" />
        <FindInviteStep
          gender={gender}
          handleRef={invite}
          onStateChange={setInviteState}
          onJoining={onJoining}
          onJoined={join}
        />
      </View>
    ),
    basics: () => <BasicsStep form={form} prefilledFromClinic={prefilledFrom} isDoctor={values.who === 'doctor'} />,
    look: () => <AppearanceStep form={form} showPrimaryColor={path === 'own'} gender={gender} />,
    clinic: () => <ClinicStep form={form} />,
    prefs: () => <ClinicPreferencesStep form={form} />,
  };
  const isInvite = step === 'invite';
  // On the first step the index is -1, which gives undefined; the back button then uses onLeave,
  // if there is one.
  const previous = steps[steps.indexOf(step) - 1];

  return (
    <form.AppForm>
      <OnboardingShell
        indicator={position && { ...position, title: position.step.title }}
        onNext={isInvite ? () => invite.current?.submit() : goOn}
        isNextDisabled={isInvite && !inviteState.canGoOn}
        isBusy={isBusy || (isInvite && inviteState.isBusy)}
        onBack={previous ? () => leaveFor(previous) : onLeave}
        error={error}
        onSignOut={signOut}
        onDeleteAccount={step === 'start' && !saved.current.firstName ? deleteAccount : undefined}
        gender={gender}
      >
        <ThemedErrorBoundary variant="compact" subject={step}>
          {bodies[step]?.()}
        </ThemedErrorBoundary>
      </OnboardingShell>
    </form.AppForm>
  );
}
