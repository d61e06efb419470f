/*
 * Explains what deletion means, and lets the user request it and then confirm it with a code.
 * Requesting and confirming are separate mutations that share their options; when either succeeds,
 * the deletion status is invalidated, and the parent picks the next state from the new answer.
 * This component therefore doesn't track the step itself: `awaitingCode` comes from outside and
 * adds the code form. Failed requests appear below the request button, failed confirmations at the
 * code field.
 */
import { useMutation, useQueryClient } from '@tanstack/react-query';
import { View } from 'react-native';
import { Button, ButtonText } from '#/components/Button';
import { CodeField, readCode } from '#/components/forms/fieldKit/CodeField';
import { EnhancedForm } from '#/components/forms/fieldKit/EnhancedForm';
import { useSubmitProps } from '#/components/forms/fieldKit/useSubmitProps';
import { Text } from '#/components/Text';
import { userMessageOf } from '#/library/explainFailure';
import { useLocale } from '#/library/locale/LocaleProvider';
import { needsMfaVerification } from '#/library/session/assuranceLevels';
import { session$ } from '#/library/session/state';
import { requestStepUp } from '#/library/session/stepUp';
import { useTRPC } from '#/library/signedIn/useTRPC';
import { ACCOUNT_DELETION_GRACE_DAYS } from '#/library/user/accountDeletion';
import { formatDaysAr } from '#/utils/arabicCounts';
import { BackupSuggestion } from './BackupSuggestion';
import { ErrorNote } from './ErrorNote';
import { type SoleOwnedOrganization, SoleOwnerWarning } from './SoleOwnerWarning';

/**
 * A non-null `blockedReason` is shown as an error and disables the request button. `awaitingCode`
 * shows the code form and turns the same button into one that asks for a new code.
 */
type Props = {
  soleOwnedOrganizations: readonly SoleOwnedOrganization[];
  blockedReason: string | null;
  awaitingCode: boolean;
};

/**
 * Shown when `userMessageOf` has no message for an error, for both mutations.
 */
const FAILED = 'تعذّر إرسال الطلب. يرجى التحقّق من الاتصال بالإنترنت ثم المحاولة مرّة أخرى.';

/**
 * Resolves to true at once if the session needs no further verification, otherwise to the outcome
 * of the step-up. `peek` reads the session at the moment of the call without subscribing to it.
 */
const stepUpIfNeeded = async () =>
  !needsMfaVerification(session$.peek()) || requestStepUp({ reason: 'لتأكيد حذف الحساب' });

export function RequestState({ soleOwnedOrganizations, blockedReason, awaitingCode }: Props) {
  const { account } = useTRPC();
  const queries = useQueryClient();
  const options = {
    // Without a network both fail at once. Otherwise they would run on reconnecting, when nobody expects it any more.
    networkMode: 'always',
    // Returning the promise keeps the mutation pending until the status has been fetched again, so
    // the button goes on loading instead of briefly offering the old state.
    onSuccess: () => queries.invalidateQueries(account.deletionStatus.queryFilter()),
  } as const;
  const request = useMutation(account.requestDeletion.mutationOptions(options));
  // `mutateAsync` rejects on failure, which `confirmCode` needs to turn the error into a form
  // error. The request above uses `mutate` and reads `request.error` instead.
  const { mutateAsync: confirm } = useMutation(account.confirmDeletion.mutationOptions(options));

  // The form's submit handler: an object that it returns holds errors by field name, and undefined
  // means that there are none.
  const confirmCode = async ({ code }: { code?: string }) => {
    // The step-up comes before the code is sent. If it isn't completed, nothing is sent and no
    // error is shown.
    if (!(await stepUpIfNeeded())) return undefined;
    try {
      await confirm({ code: readCode(code) });
      return undefined;
    } catch (error) {
      // The key has to match the name of the `CodeField`, or the message would not appear there.
      return { code: userMessageOf(error) ?? FAILED };
    }
  };

  return (
    <>
      <WhatHappens />
      <SoleOwnerWarning organizations={soleOwnedOrganizations} />
      <BackupSuggestion />
      {blockedReason && <ErrorNote text={blockedReason} />}
      {awaitingCode && (
        <EnhancedForm onSubmit={confirmCode}>
          <CodeField<{ code?: string }>
            name="code"
            label="رمز التأكيد"
            helperText="أرسلنا الرمز إليك. لن يُحذف شيء قبل إدخاله."
            testID="delete-account-code"
          />
          <Confirm />
        </EnhancedForm>
      )}
      <View className="gap-2">
        <Button
          variant={awaitingCode ? 'link' : 'outline'}
          action={awaitingCode ? 'secondary' : 'negative'}
          isDisabled={Boolean(blockedReason)}
          isLoading={request.isPending}
          className="md:self-start"
          testID="delete-account-request"
          onPress={() => request.mutate()}
        >
          <ButtonText>{awaitingCode ? 'إرسال رمز جديد' : 'طلب حذف الحساب'}</ButtonText>
        </Button>
        {request.error && (
          <Text role="alert" className="text-error-700 text-sm">
            {userMessageOf(request.error) ?? FAILED}
          </Text>
        )}
      </View>
    </>
  );
}

/**
 * A component of its own so that `useSubmitProps` runs below `EnhancedForm`; `RequestState`
 * renders that form and so stands outside it.
 */
const Confirm = () => (
  <Button action="negative" testID="delete-account-confirm" {...useSubmitProps()}>
    <ButtonText>تأكيد حذف الحساب</ButtonText>
  </Button>
);

function WhatHappens() {
  const { locale } = useLocale();
  // The texts also serve as React keys, so no two may be equal. The grace period comes from the
  // shared constant, which keeps the last point in step with it.
  const points = [
    'يُحذف حسابك وبياناتك الشخصية نهائيًا، وتنتهي جلسات تسجيل الدخول على جميع أجهزتك.',
    'إذا كنت عضوًا في عيادة، أو أحد مالكيها مع وجود مالك آخر، تُزال عضويتك فقط وتبقى العيادة وبياناتها كما هي.',
    'إذا كنت المالك الوحيد لعيادة، تُحذف العيادة نهائيًا مع جميع بياناتها، حتى لو كان فيها أعضاء آخرون في الفريق الطبي.',
    `يُنفَّذ الحذف بعد ${formatDaysAr(ACCOUNT_DELETION_GRACE_DAYS, locale)} من تأكيد الطلب، ويمكنك إلغاؤه في أي وقت قبل ذلك. بعد الحذف لا يمكن استعادة الحساب أو البيانات.`,
  ];
  return (
    <View className="gap-2">
      {points.map((point) => (
        <View key={point} className="flex-row gap-2">
          <Text className="text-typography-600">•</Text>
          <Text className="flex-1 text-typography-700">{point}</Text>
        </View>
      ))}
    </View>
  );
}
