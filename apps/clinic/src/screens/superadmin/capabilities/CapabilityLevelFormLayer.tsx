/*
 * Lets an operator override a capability's update level, or drop the override and return to the
 * default. Both need a reason and end alike: on success the form is reset and closed, on failure
 * it stays open with a message. Saving goes through the form's validation and `onSubmit`, whereas
 * returning to the default is a separate button that reads the reason from the form's state. The
 * two share one error, shown in the footer.
 */
import { UPDATE_LEVELS } from '@quorvelane/domain/clientCapabilities';
import type { CapabilityEntry } from '@quorvelane/superadmin-db/answers';
import { REASON_LENGTH } from '@quorvelane/superadmin-db/reasonLength';
import { View } from 'react-native';
import { z } from 'zod';
import { Button, ButtonText } from '#/components/Button';
import { FieldShell } from '#/components/forms/appForm/FieldShell';
import { TanStackFormLayer } from '#/components/forms/appForm/TanStackFormLayer';
import { useAppForm } from '#/components/forms/appForm/useAppForm';
import { errorMessage } from '#/components/forms/errorMessage';
import { useFormError } from '#/components/forms/useFormError';
import { SelectableTile, SelectableTileGroup } from '#/components/SelectableTile';
import { Text } from '#/components/Text';
import { useClearCapabilityOverride, useSetCapabilityOverride } from './capabilityData';
import { LEVEL_DESCRIPTIONS, LEVEL_LABELS } from './capabilityTexts';

/**
 * Trimming comes before the length checks, so spaces around a reason don't count towards its
 * minimum or maximum.
 */
const schema = z.object({
  level: z.enum(UPDATE_LEVELS),
  reason: z
    .string()
    .trim()
    .min(REASON_LENGTH.min, 'اكتب سبب التغيير')
    .max(REASON_LENGTH.max, 'النصّ طويل جدًّا (١٠٠٠ محرف على الأكثر).'),
});

type Props = { capability: CapabilityEntry; isOpen: boolean; onClose: () => void };

/** Chooses how urgently users must update whose version lacks a capability. */
export function CapabilityLevelFormLayer({ capability, isOpen, onClose }: Props) {
  const { token, level, defaultLevel, isOverridden } = capability;
  const { error, setError, clearError } = useFormError();
  const { mutateAsync: setOverride } = useSetCapabilityOverride();
  // This request runs outside the form's submission, so the form doesn't know that it is pending;
  // the button needs its own flag to show it.
  const { mutateAsync: clearOverride, isPending: isClearing } = useClearCapabilityOverride();
  // The form starts at the level in force. The cast widens the type from these starting values to
  // what the schema accepts.
  const form = useAppForm({
    defaultValues: { level, reason: '' } as z.input<typeof schema>,
    validators: { onSubmit: schema },
    onSubmit: async ({ value }) => {
      // Removes the message of an earlier attempt, which would otherwise remain while this one
      // runs.
      clearError();
      try {
        // Trimmed again, because validating with a schema doesn't change the values: `onSubmit`
        // receives them as typed.
        await setOverride({ token, level: value.level, reason: value.reason.trim() });
        // Reached only after the server has accepted. When the request rejects, both calls are
        // skipped, so the chosen level and the reason are kept for another try.
        form.reset();
        onClose();
      } catch (failure) {
        setError(errorMessage(failure, 'تعذّر تغيير المستوى'));
      }
    },
  });
  // Pressing this button doesn't submit the form, so `schema` isn't applied and the reason's
  // minimum is checked by hand. The level selected in the tiles plays no part.
  const returnToDefault = async () => {
    clearError();
    // Read at the time of the press, so it is what the field holds then. A reason of three spaces
    // becomes an empty string and counts as length 0.
    const reason = form.state.values.reason.trim();
    // Returns before any request is made, with a message that names this action and not a change
    // of level.
    if (reason.length < REASON_LENGTH.min) return setError('اكتب سبب العودة إلى المستوى الافتراضي');
    try {
      // Sends no level: the request names only the capability and the reason.
      await clearOverride({ token, reason });
      form.reset();
      onClose();
    } catch (failure) {
      setError(errorMessage(failure, 'تعذّر التغيير'));
    }
  };
  // The button for the default level appears only while an override exists, since otherwise there
  // is nothing to clear.
  return (
    <TanStackFormLayer
      form={form}
      title="تغيير مستوى التحديث"
      isOpen={isOpen}
      onClose={onClose}
      testID="capability-level"
      footer={
        // Reversed, since Tab leads from the last field to saving first.
        <View className="flex-1 flex-col-reverse">
          <form.FormFooter error={error ?? undefined} />
          {isOverridden && (
            <Button
              variant="outline"
              action="secondary"
              size="sm"
              className="self-start"
              isLoading={isClearing}
              onPress={returnToDefault}
              testID="capability-clear-override"
            >
              <ButtonText>{`العودة إلى المستوى الافتراضي (${LEVEL_LABELS[defaultLevel]})`}</ButtonText>
            </Button>
          )}
        </View>
      }
    >
      <Text className="mb-2 font-medium">{token}</Text>
      <form.AppField name="level">
        {({ state, handleChange }) => (
          <FieldShell>
            {() => (
              <SelectableTileGroup label="المستوى" hasChoice>
                {UPDATE_LEVELS.map((each) => (
                  <SelectableTile
                    key={each}
                    title={LEVEL_LABELS[each]}
                    description={LEVEL_DESCRIPTIONS[each]}
                    isSelected={each === state.value}
                    onSelect={() => handleChange(each)}
                    testID={`capability-level-${each}`}
                  />
                ))}
              </SelectableTileGroup>
            )}
          </FieldShell>
        )}
      </form.AppField>
      <form.AppField name="reason">
        {(field) => (
          <field.TextAreaField
            label="السبب"
            placeholder="مثال: الإصدارات القديمة تفقد بعض التعديلات"
            testID="capability-reason"
          />
        )}
      </form.AppField>
    </TanStackFormLayer>
  );
}
