/*
 * Collects the invited person's name and honorific, and whether the invitation goes by contact
 * details or by a code. It subscribes to the form's values, so the choice of honorific changes the
 * wording of the question and the tiles at once. The contact fields appear inside their tile only
 * while 'contact' is selected, and a note about sharing the code appears otherwise. The name and
 * honorific fields are nested because one input edits both; its single error slot shows the
 * honorific's error before the name's. Writes made by this component go through a guard that drops
 * them during submission.
 */
import { TEXT_LIMITS } from '@quorvelane/domain/textLimits';
import { useStore } from '@tanstack/react-form';
import { View } from 'react-native';
import { touchedError } from '#/components/forms/appForm/FieldShell';
import type { AnyAppForm } from '#/components/forms/appForm/useAppForm';
import { SelectableTile, SelectableTileGroup } from '#/components/SelectableTile';
import { Text } from '#/components/Text';
import type { ReaderGender } from '#/library/user/gendered';
import { HonorificNameInput } from '#/records/team/HonorificNameInput';
import { formForGender, HONORIFICS, honorificsForRole } from '#/records/team/honorifics';
import {
  type CreateInviteFormValues,
  howToInviteQuestion,
  inviteFieldValidators,
  revalidateContactFields,
} from '../inviteFormModel';
import { InviteContactFields } from './InviteContactFields';

/**
 * The form must hold the values of `CreateInviteFormValues`, which its loose type doesn't check.
 */
type Props = { form: AnyAppForm; readerGender: ReaderGender };

/** The step for the invited person's name, and for how the invitation reaches them. */
export function ReachStep({ form, readerGender }: Props) {
  // The cast restores the types that `AnyAppForm` has lost. It checks nothing at run time.
  const values = useStore(form.store, (state) => state.values as CreateInviteFormValues);
  const { role, honorific, mode, hasEmail, hasPhone } = values;
  // Null until an honorific is chosen, so the texts below must also have a wording for an unknown
  // gender.
  const invitee = honorific ? HONORIFICS[honorific].gender : null;
  // Addresses the reader and mentions the invitee, hence both genders. It serves as the visible
  // heading and as the label of the tile group, which keeps the two the same.
  const question = howToInviteQuestion(readerGender, invitee);
  // The validators are attached to the fields here and run in addition to the form's own schema.
  const validators = inviteFieldValidators(readerGender);
  /** Ignores changes while the invitation is being created, which would be lost. */
  const unlessSubmitting =
    <Value,>(write: (value: Value) => void) =>
    (value: Value) => {
      // Reads the state when the change happens, not when the handler is made, so a handler from
      // an earlier render still notices a submission that has started since.
      if (!form.state.isSubmitting) write(value);
    };
  return (
    <View className="gap-3">
      <form.AppField name="honorific" validators={{ onSubmit: validators.honorific }}>
        {(title) => (
          <form.AppField name="name" validators={{ onBlur: validators.name, onSubmit: validators.name }}>
            {(name) => (
              <HonorificNameInput
                label="اسم العضو الجديد"
                placeholder="مثال: هالة قبّاني"
                name={name.state.value}
                onChangeName={unlessSubmitting(name.handleChange)}
                onBlurName={name.handleBlur}
                honorific={honorific}
                onChangeHonorific={unlessSubmitting(title.handleChange)}
                choices={honorificsForRole(role)}
                maxLength={TEXT_LIMITS.personName}
                error={touchedError(title.state.meta) ?? touchedError(name.state.meta)}
                readerGender={readerGender}
                testID="invite-name"
              />
            )}
          </form.AppField>
        )}
      </form.AppField>
      <Text className="font-semibold">{question}</Text>
      <form.AppField name="mode" listeners={{ onChange: () => revalidateContactFields(form) }}>
        {(field) => (
          <SelectableTileGroup label={question} hasChoice>
            <SelectableTile
              title={formForGender(
                invitee,
                'أعرف بريده الإلكتروني أو رقم هاتفه',
                'أعرف بريدها الإلكتروني أو رقم هاتفها',
              )}
              description={formForGender(
                invitee,
                'ستظهر له الدعوة تلقائيًا بمجرد إنشائه حسابًا بنفس البريد أو الرقم.',
                'ستظهر لها الدعوة تلقائيًا بمجرد إنشائها حسابًا بنفس البريد أو الرقم.',
              )}
              isSelected={mode === 'contact'}
              onSelect={() => unlessSubmitting(field.handleChange)('contact')}
              testID="invite-mode-contact"
            >
              {mode === 'contact' && <InviteContactFields form={form} hasEmail={hasEmail} hasPhone={hasPhone} />}
            </SelectableTile>
            <SelectableTile
              title={formForGender(invitee, 'لا أعرف بريده ولا رقم هاتفه', 'لا أعرف بريدها ولا رقم هاتفها')}
              description={formForGender(
                invitee,
                'سننشئ رمزًا من ٨ أرقام يمكنك إعطاؤه له ليستخدمه عند الانضمام.',
                'سننشئ رمزًا من ٨ أرقام يمكنك إعطاؤه لها لتستخدمه عند الانضمام.',
              )}
              isSelected={mode === 'code'}
              onSelect={() => unlessSubmitting(field.handleChange)('code')}
              testID="invite-mode-code"
            />
          </SelectableTileGroup>
        )}
      </form.AppField>
      {mode !== 'contact' && (
        <Text className="text-typography-500 text-xs">يمكنك مشاركة الرمز عبر واتساب أو نسخه بعد إنشاء الدعوة.</Text>
      )}
    </View>
  );
}
