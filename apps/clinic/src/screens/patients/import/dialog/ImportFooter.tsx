/*
 * Reads everything it shows from the surrounding form and from the import's shared progress, so it
 * has to be rendered inside that form. The ticks give the number on the button, the form's state
 * decides whether the missing choice is pointed out, and a running submission brings up the
 * progress bar and changes the label of the cancel button.
 */
import { useValue } from '@legendapp/state/react';
import CircleAlert from 'lucide-react-native/icons/circle-alert';
import { useFormState } from 'react-final-form';
import { View } from 'react-native';
import { ButtonText } from '#/components/Button';
import { CancelButton, FormButtons } from '#/components/forms/FormButtons';
import { FormError } from '#/components/forms/fieldKit/FormLayer';
import { useFormValue } from '#/components/forms/fieldKit/useFormValue';
import { useSubmitProps } from '#/components/forms/fieldKit/useSubmitProps';
import { NoticeBox } from '#/components/NoticeBox';
import { ProgressBar } from '#/components/ProgressBar';
import { ProtectedButton } from '#/components/permissions/ProtectedButton';
import { Text } from '#/components/Text';
import { useLocale } from '#/library/locale/LocaleProvider';
import { ADD_PATIENTS } from '#/records/patients/patientAbilities';
import { importProgress$ } from '../importProgress';
import { countTicks, TICKS, type Ticks } from './ticks';

/** The footer of the import dialog: its errors, progress and button. */
export function ImportFooter({ onClose }: { onClose: () => void }) {
  const submit = useSubmitProps(onClose);
  // Before the field has a value the count is 0.
  const count = countTicks(useFormValue<Ticks>(TICKS) ?? []);
  const { numberFormatter } = useLocale();
  return (
    <View className="w-full gap-3">
      <NothingTicked />
      <FormError />
      {submit.isLoading && <StoringProgress />}
      <FormButtons
        save={
          <ProtectedButton ability={ADD_PATIENTS} testID="import-contacts-submit" {...submit}>
            <ButtonText>{`استيراد ${numberFormatter.format(count)} جهة اتصال`}</ButtonText>
          </ProtectedButton>
        }
        beside={<CancelButton label={submit.isLoading ? 'إغلاق' : undefined} />}
      />
    </View>
  );
}

/** The error of an import without ticked contacts, shown once somebody has tried that. */
function NothingTicked() {
  // Subscribes to these two values only, so that other changes of the form don't render the notice
  // again.
  const { error, submitFailed } = useFormState({ subscription: { error: true, submitFailed: true } });
  // The validation error exists as soon as nothing is ticked, even when the dialog has just
  // opened; submitFailed holds it back until an import was tried. It goes away with the first
  // tick, because the validation then returns no error.
  if (!error || !submitFailed) return null;
  return (
    <NoticeBox role="alert" tone="error" icon={CircleAlert}>
      {error}
    </NoticeBox>
  );
}

/**
 * A component of its own, so that progress renders only the bar again and is observed only during
 * a submission. The value is null as long as there is no progress to tell.
 */
const StoringProgress = () => (
  <View className="gap-2">
    <ProgressBar
      value={useValue(importProgress$)?.done ?? null}
      label="تقدّم الاستيراد"
      testID="import-contacts-progress"
    />
    <Text className="text-sm text-typography-500">يستمر الاستيراد إن أغلقت هذه النافذة.</Text>
  </View>
);
