import CircleAlert from 'lucide-react-native/icons/circle-alert';
import CircleCheck from 'lucide-react-native/icons/circle-check';
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { Button, ButtonText } from '../../../components/Button';
import { EnhancedForm, type FormOptions } from '../../../components/forms/fieldKit/EnhancedForm';
import { FormError } from '../../../components/forms/fieldKit/FormLayer';
import { useSubmitProps } from '../../../components/forms/fieldKit/useSubmitProps';
import { Icon } from '../../../components/Icon';
import { NonIdealState } from '../../../components/NonIdealState';
import { Spinner } from '../../../components/Spinner';
import { Text } from '../../../components/Text';
import { assuranceLevelsOf } from '../../../library/session/assuranceLevels';
import { useSupabaseSession } from '../../../library/session/useSupabaseSession';

/** What each of the page's dialogs is given. */
export type DialogProps = {
  onClose: () => void;
  /** Something changed that the page shows. */
  onSuccess: () => void;
};

export const UNEXPECTED = 'حدث خطأ غير متوقع';

type FormBodyProps = {
  intro?: string;
  /** Ends the intro: the number or address that it is about. */
  contact?: ReactNode;
  submitLabel: string;
  submitTestID: string;
  cancelLabel?: string;
  onCancel?: () => void;
  children: ReactNode;
};

export const FormBody = ({
  intro,
  contact,
  submitLabel,
  submitTestID,
  cancelLabel = 'إلغاء',
  onCancel,
  children,
}: FormBodyProps) => (
  <View>
    {intro && (
      <Text className="mb-4 text-sm text-typography-600">
        {intro} {contact}
      </Text>
    )}
    {children}
    <FormError />
    <View className="mt-4 flex-row justify-end gap-2">
      {onCancel && (
        <Button variant="outline" action="secondary" onPress={onCancel}>
          <ButtonText>{cancelLabel}</ButtonText>
        </Button>
      )}
      <Submit label={submitLabel} testID={submitTestID} />
    </View>
  </View>
);

type FormStepProps = Omit<FormOptions, 'children'> & FormBodyProps;

export const FormStep = ({
  intro,
  contact,
  submitLabel,
  submitTestID,
  cancelLabel,
  onCancel,
  children,
  ...form
}: FormStepProps) => (
  <EnhancedForm failure={UNEXPECTED} {...form}>
    <FormBody {...{ intro, contact, submitLabel, submitTestID, cancelLabel, onCancel }}>{children}</FormBody>
  </EnhancedForm>
);

/** Whoever signed in elsewhere with the password alone is out as soon as the account asks for more. */
export function OtherSessionsNote() {
  const [session] = useSupabaseSession();
  if (assuranceLevelsOf(session).nextLevel === 'aal2') return null;
  return (
    <Text testID="other-sessions-note" className="mt-4 text-sm text-typography-600">
      عند التفعيل ينتهي تسجيل الدخول على أجهزتك الأخرى، ويلزم الدخول فيها من جديد. لا يضيع شيء مما حُفظ عليها.
    </Text>
  );
}

const Submit = ({ label, testID }: { label: string; testID: string }) => (
  <Button testID={testID} {...useSubmitProps()}>
    <ButtonText>{label}</ButtonText>
  </Button>
);

export const BusyView = ({ text }: { text: string }) => (
  <View className="items-center gap-3 py-8">
    <Spinner size="large" />
    <Text className="text-typography-600">{text}</Text>
  </View>
);

type ResultProps = { title: string; text: string; onClose: () => void };

export const SuccessView = ({ title, text, onClose }: ResultProps) => (
  <NonIdealState
    variant="compact"
    direction="horizontal"
    icon={<Icon as={CircleCheck} className="size-10 text-success-700" />}
    title={title}
    subtitle={text}
    action={{ label: 'حسنًا', onPress: onClose, testID: 'dialog-done' }}
  />
);

export const FailureView = ({ text, onClose, onRetry }: Omit<ResultProps, 'title'> & { onRetry?: () => void }) => (
  <NonIdealState
    variant="compact"
    direction="horizontal"
    icon={<Icon as={CircleAlert} className="size-10 text-error-700" />}
    title="حدث خطأ"
    subtitle={text}
    action={onRetry ? { label: 'إعادة المحاولة', onPress: onRetry } : { label: 'إغلاق', onPress: onClose }}
    secondaryAction={onRetry && { label: 'إغلاق', onPress: onClose }}
  />
);
