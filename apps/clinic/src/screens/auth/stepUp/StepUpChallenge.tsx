/*
 * Loads the user's verified factors and, if there are some, runs a wizard that lets the user
 * choose one and prove it. `resolve(true)` follows a successful check, `resolve(false)` a close or
 * cancel, and `reject` receives only what the loading throws. For a factor with a code, arriving
 * at the code step requests a challenge, whose id the submit needs along with the code. A webauthn
 * factor needs neither and is checked wholly within the submit.
 */
import { useStore } from '@tanstack/react-form';
import { useRouter } from 'expo-router';
import { useCallback, useEffect, useEffectEvent, useMemo, useState } from 'react';
import { View } from 'react-native';
import { z } from 'zod';
import { TanStackFormLayer } from '#/components/forms/appForm/TanStackFormLayer';
import { markFieldInvalid, useAppForm } from '#/components/forms/appForm/useAppForm';
import { type FormWizardStep, useFormWizard, useWizardEnterKey } from '#/components/forms/appForm/useFormWizard';
import { useStepper } from '#/components/forms/appForm/useStepper';
import { WizardFooter, WizardStepIndicator } from '#/components/forms/appForm/wizardParts';
import { ResponsiveLayer } from '#/components/layers/ResponsiveLayer';
import { NonIdealState, waitingIcon } from '#/components/NonIdealState';
import { Text } from '#/components/Text';
import { useLocale } from '#/library/locale/LocaleProvider';
import { explainAuthError } from '#/library/session/explainAuthError';
import { supabase$ } from '#/library/session/supabase';
import { usePhoneEnding } from '#/library/session/usePhoneEnding';
import { verifyFactor } from '#/library/session/verifyFactor';
import { normalizeCodeInput } from '#/utils/normalizeCodeInput';
import { codeHelperText, factorKind, factorLabel, type MfaFactor } from './factors';

const TITLE = 'تأكيد الهوية';
const CODE_LENGTH = 6;

type Values = { factorId: string; code: string };
type Props = { reason?: string; resolve: (isVerified: boolean) => void; reject?: (error: unknown) => void };

/** Asks a signed-in user for a second factor, before an action that demands it. */
export function StepUpChallenge({ reason, resolve, reject }: Props) {
  const [factors, setFactors] = useState<readonly MfaFactor[]>();
  const [problem, setProblem] = useState('');
  // An effect event sees the latest `reject` without being a dependency, so the effect below can
  // load the factors once per mount.
  const fail = useEffectEvent((error: unknown) => reject?.(error));
  useEffect(() => {
    // Cleared on unmount, so that an answer or a failure arriving later neither sets state nor
    // rejects a request that is already settled.
    let isOpen = true;
    const load = async () => {
      const { data, error } = await supabase$.peek().auth.mfa.listFactors();
      if (!isOpen) return;
      // An error that the client returns is explained in the dialog, while one that it throws goes
      // to `reject`.
      if (error) setProblem(explainAuthError(error));
      else setFactors(data.all.filter(({ status }) => status === 'verified'));
    };
    load().catch((error) => isOpen && fail(error));
    return () => {
      isOpen = false;
    };
  }, []);

  // Undefined factors mean that loading isn't finished, and an empty list that none is verified.
  // The form mounts only with at least one factor, so its initial values can be taken from the
  // list.
  if (factors?.length) return <ChallengeForm factors={factors} reason={reason} resolve={resolve} />;
  return (
    <ResponsiveLayer title={TITLE} isOpen onClose={() => resolve(false)} testID="step-up">
      {factors ? (
        <NoFactor onClose={() => resolve(false)} />
      ) : problem ? (
        <NonIdealState
          variant="compact"
          subtitle={problem}
          action={{ label: 'إغلاق', onPress: () => resolve(false) }}
        />
      ) : (
        <NonIdealState variant="compact" icon={waitingIcon} subtitle="جارٍ التحضير…" />
      )}
    </ResponsiveLayer>
  );
}

function NoFactor({ onClose }: { onClose: () => void }) {
  const router = useRouter();
  return (
    <NonIdealState
      variant="compact"
      subtitle="هذا الإجراء يتطلّب التحقق بخطوتين، ولم تُفعّل أي طريقة تحقّق بعد."
      action={{
        label: 'تفعيل التحقق بخطوتين',
        testID: 'step-up-go-to-security',
        // The request is settled as not verified before the navigation, because this challenge
        // doesn't wait for the user to enable a factor on the other screen.
        onPress: () => {
          onClose();
          router.push('/settings/security', { withAnchor: true });
        },
      }}
      secondaryAction={{ label: 'إلغاء', variant: 'outline', onPress: onClose }}
    />
  );
}

type FormProps = Pick<Props, 'reason' | 'resolve'> & { factors: readonly MfaFactor[] };

function ChallengeForm({ factors, reason, resolve }: FormProps) {
  const [only, ...others] = factors;
  const [challengeId, setChallengeId] = useState<string>();
  const [problem, setProblem] = useState('');
  const nameEnding = usePhoneEnding();
  const { numberFormatter } = useLocale();
  const { mfa } = supabase$.peek().auth;
  const factorOf = (id: string) => factors.find((factor) => factor.id === id);

  // With a single factor there is nothing to choose, so the wizard consists of the code step
  // alone; with two or more, both steps are shown.
  const steps = useMemo<readonly FormWizardStep<Values>[]>(
    () => [
      { id: 'factor', title: 'الطريقة', fields: ['factorId'], isEnabled: () => factors.length !== 1 },
      { id: 'code', title: 'الرمز', fields: ['code'] },
    ],
    [factors],
  );
  // The length is checked after normalization, as it is the normalized code that gets submitted:
  // five digits fail with a message at the code field, six pass. A webauthn factor passes with the
  // code left empty.
  const schema = useMemo(
    () =>
      z
        .object({ factorId: z.string().min(1, 'اختر طريقة التحقق'), code: z.string() })
        .refine(
          ({ factorId, code }) =>
            factors.find(({ id }) => id === factorId)?.factor_type === 'webauthn' ||
            normalizeCodeInput(code).length === CODE_LENGTH,
          { path: ['code'], message: `الرمز مكوّن من ${numberFormatter.format(CODE_LENGTH)} أرقام` },
        ),
    [factors, numberFormatter],
  );

  // Both a returned and a thrown error end up in `problem`, so the promise doesn't reject and
  // callers may leave it unawaited. The callback is memoized because the effect below depends on
  // it: a new identity would begin another challenge.
  const begin = useCallback(
    (factorId: string) =>
      mfa.challenge({ factorId }).then(
        ({ data, error }) => (error ? setProblem(explainAuthError(error)) : setChallengeId(data.id)),
        (error) => setProblem(explainAuthError(error)),
      ),
    [mfa],
  );

  const stepper = useStepper(steps);
  // `only` is the first factor, and the sole one just when `others` is empty. Its id is then
  // preset, since the step that would ask for it is hidden and the schema demands an id. Among
  // several factors the field starts empty, which forces a choice.
  const form = useAppForm({
    defaultValues: { factorId: others.length === 0 ? (only?.id ?? '') : '', code: '' } satisfies Values,
    validators: { onSubmit: schema },
    onSubmit: async ({ value: { factorId, code } }) => {
      setProblem('');
      // Has to come before the test of `challengeId`, which is never set for a webauthn factor.
      if (factorOf(factorId)?.factor_type === 'webauthn') {
        const { error } = await mfa.webauthn.authenticate({ factorId });
        return error ? setProblem(explainAuthError(error)) : resolve(true);
      }
      // Without an id there is nothing to check the code against. Another challenge is requested,
      // and the user has to submit again once it has begun.
      if (!challengeId) {
        void begin(factorId);
        return setProblem('لم يبدأ التحقق بعد. أعد المحاولة.');
      }
      const error = await verifyFactor({ factorId, challengeId, code: normalizeCodeInput(code) });
      return error ? markFieldInvalid(form as never, 'code', explainAuthError(error)) : resolve(true);
    },
  });
  const values = useStore(form.store, (state) => state.values);
  const wizard = useFormWizard({ form: form as never, stepper, steps, values });
  const onEnter = useWizardEnterKey(form, wizard);
  const factor = factorOf(values.factorId);
  const isAtCode = wizard.currentStep?.id === 'code';

  // Each visit to the code's step begins a new challenge, which also sends the code if the factor is a phone.
  const challenged = isAtCode && factor && factor.factor_type !== 'webauthn' ? factor.id : undefined;
  // Leaving the code step makes `challenged` undefined, so coming back runs the effect again even
  // for the same factor. Depending on the id instead of the factor object keeps other renders from
  // requesting more codes.
  useEffect(() => {
    if (!challenged) return;
    setProblem('');
    // Drops the id of the previous challenge at once. A submit before the new answer then meets
    // the missing id, and doesn't pair the code with an outdated challenge.
    setChallengeId(undefined);
    void begin(challenged);
  }, [challenged, begin]);

  return (
    <TanStackFormLayer
      form={form}
      title={TITLE}
      testID="step-up"
      isOpen
      onClose={() => resolve(false)}
      onSubmit={onEnter}
      footer={
        <View className="flex-1">
          <WizardFooter
            isFirst={wizard.isFirst}
            isLast={wizard.isLast}
            onNext={wizard.next}
            onBack={wizard.back}
            onCancel={() => resolve(false)}
            submitLabel="تأكيد"
            error={problem || undefined}
          />
        </View>
      }
    >
      <View className="gap-4">
        {reason && <Text>{reason}</Text>}
        {wizard.visibleSteps.length > 1 && (
          <WizardStepIndicator steps={wizard.visibleSteps} position={wizard.position} onGoTo={wizard.goTo} />
        )}
        {!isAtCode ? (
          <form.AppField name="factorId">
            {(field) => (
              <field.RadioGroupField
                label="طريقة التحقق"
                options={factors.map((choice) => ({
                  value: choice.id,
                  label: factorLabel(choice, nameEnding(choice.phone_ending)),
                  testID: `step-up-factor-${factorKind(choice)}`,
                }))}
              />
            )}
          </form.AppField>
        ) : factor?.factor_type === 'webauthn' ? (
          <Text>استخدم مفتاح المرور الخاص بك للتحقق</Text>
        ) : (
          <form.AppField name="code">
            {(field) => (
              <field.TextField
                label="رمز التحقق"
                helperText={codeHelperText(factor, nameEnding(factor?.phone_ending))}
                inputMode="numeric"
                isLeftToRight
                autoComplete="one-time-code"
                autoFocus
                testID="step-up-code"
              />
            )}
          </form.AppField>
        )}
      </View>
    </TanStackFormLayer>
  );
}
