/*
 * Grants platform roles in two steps inside one layer: first a search for a person, then a form
 * with roles and a reason. Which step is shown depends solely on `selected`. Submitting goes
 * through the identity check of `guard` before the roles are sent, and only a completed grant
 * resets the form and the search text. Any other outcome leaves the person selected, with an error
 * in the footer.
 */
import { platformRoleOptions } from '@quorvelane/domain/permissions/platform/platformTexts';
import { ADMIN_ROLES_FORM_DEFAULTS, adminRolesFormSchema } from '@quorvelane/superadmin-db/adminForms';
import type { AdminCandidate } from '@quorvelane/superadmin-db/answers';
import { useState } from 'react';
import { View } from 'react-native';
import { FormFooter } from '#/components/forms/appForm/FormFooter';
import { TanStackFormLayer } from '#/components/forms/appForm/TanStackFormLayer';
import { useAppForm } from '#/components/forms/appForm/useAppForm';
import { errorMessage } from '#/components/forms/errorMessage';
import { useFormError } from '#/components/forms/useFormError';
import { type ResponsiveLayerProps, ResponsiveLayerScrollView } from '#/components/layers/ResponsiveLayer';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { usePlatformStepUp } from '#/screens/superadmin/frame/usePlatformStepUp';
import { adminDisplayName } from '../adminDisplayName';
import { useSetAdminRoles } from '../adminQueries';
import { GRANT } from '../grant';
import { CandidateSearch } from './CandidateSearch';

/**
 * Built once at module level, since the options depend on nothing in the component. The argument
 * differs from the one in the form for existing operators.
 */
const OPTIONS = platformRoleOptions('promote-role');

type Props = { isOpen: boolean; onOpen: () => void; onClose: () => void } & Pick<ResponsiveLayerProps, 'trigger'>;

/** Finds somebody and makes them an operator. Closing the form keeps its values until somebody was added. */
export function PromoteAdminFormLayer({ onClose, ...layer }: Props) {
  const [text, setText] = useState('');
  // Null means that the search is shown. Picking a row sets it and thereby swaps the content and
  // brings up the footer.
  const [selected, setSelected] = useState<AdminCandidate | null>(null);
  const { error, setError, clearError } = useFormError();
  const { mutateAsync: setRoles } = useSetAdminRoles();
  const { guard } = usePlatformStepUp(GRANT, { reason: 'لمنح صلاحيات مشرف على المنصّة' });

  // Serves as the footer's back action. The error goes as well, because it concerned the attempt
  // for the person who is being left.
  const unselect = () => {
    setSelected(null);
    clearError();
  };
  // Leaves the search text, the ticked roles and the reason alone, so reopening starts at the
  // search with the earlier text still in it.
  const close = () => {
    unselect();
    onClose();
  };
  const form = useAppForm({
    defaultValues: ADMIN_ROLES_FORM_DEFAULTS,
    validators: { onSubmit: adminRolesFormSchema },
    // Without a selection there is no footer to submit from; this check also narrows the type for
    // the `userId` below.
    onSubmit: async ({ value: { roles, reason } }) => {
      if (!selected) return;
      clearError();
      // An empty list is refused here, before any identity check, because sending no roles would
      // make nobody an operator.
      if (roles.length === 0) {
        setError('اختر دورًا واحدًا على الأقلّ');
        return;
      }
      try {
        // The request sits inside the callback, so it is sent only once `guard` runs it. `ran`
        // tells a finished request from an identity check that was not completed.
        const { ran } = await guard(() => setRoles({ userId: selected.userId, roles, reason: reason.trim() }));
        if (!ran) {
          setError('لم يكتمل تأكيد الهوية، ولم تُمنح الصلاحيات.');
          return;
        }
      } catch (failure) {
        setError(errorMessage(failure, 'تعذّر منح الصلاحيات'));
        return;
      }
      // Reached only after a completed grant, as each other path has returned by now. `close`
      // alone would keep these values for the next person.
      form.reset();
      setText('');
      close();
    },
  });

  // The layer can't be closed while a submission is running, so its outcome still has a place to
  // appear. The layer's own scroll view is off because the search brings its own list, and the
  // form step adds a scroll view itself.
  return (
    <TanStackFormLayer
      form={form}
      title="إضافة مشرف منصّة"
      onClose={close}
      canClose={() => !form.state.isSubmitting}
      useScrollView={false}
      testID="promote-admin-layer"
      {...layer}
      footer={
        selected && (
          <View className="flex-1">
            <FormFooter
              onCancel={unselect}
              cancelLabel="رجوع"
              cancelTestID="form-back"
              submitLabel="منح"
              error={error ?? undefined}
            />
          </View>
        )
      }
    >
      {selected ? (
        <ResponsiveLayerScrollView contentContainerClassName="p-4 pt-1">
          <View className="mb-4">
            <SensitiveText testID="promote-admin-selected" className="font-semibold">
              {adminDisplayName(selected)}
            </SensitiveText>
            <SensitiveText className="text-typography-500 text-xs">{selected.email || selected.userId}</SensitiveText>
          </View>
          <form.AppField name="roles">
            {(field) => (
              <field.CheckboxGroupField
                variant="tile"
                label="الأدوار"
                helperText="لا يمكنك منح دور يتضمّن صلاحيات لا تملكها أنت."
                options={OPTIONS}
              />
            )}
          </form.AppField>
          <form.AppField name="reason">
            {(field) => (
              <field.TextAreaField
                label="سبب المنح"
                placeholder="مثال: انضمّ إلى فريق الدعم"
                testID="promote-admin-reason"
              />
            )}
          </form.AppField>
        </ResponsiveLayerScrollView>
      ) : (
        <CandidateSearch text={text} onChangeText={setText} onSelect={setSelected} />
      )}
    </TanStackFormLayer>
  );
}
