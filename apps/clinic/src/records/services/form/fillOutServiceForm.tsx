import { useRef } from 'react';
import type { TextInput } from 'react-native';
import { FormLayer } from '#/components/forms/fieldKit/FormLayer';
import { useFormAnswer } from '#/components/forms/fieldKit/useFormAnswer';
import { promiseRender } from '#/components/layers/promiseRender';
import { useSystem } from '#/library/data/liveQueries';
import { useDefaultCurrency } from '#/library/locale/clinicCurrencies';
import { useOrganization } from '#/library/user/organizationContext';
import { TakenNameError } from '#/utils/TakenNameError';
import { readServiceItem, type ServiceItem } from '../list/serviceItem';
import { AddOrEditServiceForm } from './AddOrEditServiceForm';
import { type ServiceFormValues, submitAddOrEditService } from './submitAddOrEditService';

type Props = {
  initialValues?: Partial<ServiceFormValues>;
  resolve: (service: ServiceItem | null) => void;
  reject?: (error: unknown) => void;
};

function ServiceForm({ initialValues, resolve, reject }: Props) {
  const { db } = useSystem();
  const { organizationId } = useOrganization();
  const currency = useDefaultCurrency();
  const nameField = useRef<TextInput>(null);
  const { answerWith, close } = useFormAnswer({ resolve, reject });
  return (
    <FormLayer
      title="إضافة خدمة جديدة"
      isOpen
      onClose={close}
      isBottomAnchorAllowed={false}
      useScrollView={false}
      initialFocusRef={nameField}
      testID="service-form"
      wrapperProps={{
        initialValues: { currency, ...initialValues },
        keepDirtyOnReinitialize: true,
        onSubmit: async ({ new_category: newCategory, ...values }) => {
          try {
            return await answerWith(async () => {
              const { treatmentTypeId } = await submitAddOrEditService(db, { values, newCategory, organizationId });
              // Read in a transaction, and so on the connection that writes: while the device is busy, the read-only
              // connections see the new row late.
              const read = (transaction: typeof db) => readServiceItem(transaction, organizationId, treatmentTypeId);
              return (await db.transaction().execute(read)) ?? null;
            });
          } catch (error) {
            if (error instanceof TakenNameError) return { name: error.message };
            throw error;
          }
        },
      }}
    >
      <AddOrEditServiceForm initialFocusRef={nameField} />
    </FormLayer>
  );
}

/**
 * Has the user add a service; resolves to it, or to null. The caller must render the modal beside itself.
 *
 *     const service = await fillOutServiceForm({ initialValues: { name: 'تاج زيركون' } });
 */
export const [fillOutServiceForm, FillOutServiceFormModal] = promiseRender(ServiceForm);
