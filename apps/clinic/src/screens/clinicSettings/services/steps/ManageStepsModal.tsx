/*
 * Loads a service's steps when the modal opens, lets the user edit them as one form, and stores
 * them together on submit. The layer stays closed until the steps have been read, so the form
 * never starts out empty by mistake. On saving, the edited steps go to `submitSaveSteps` along
 * with those the form opened with, and the event is tracked after that.
 */
import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { Button, ButtonText } from '#/components/Button';
import { CancelButton, FormButtons } from '#/components/forms/FormButtons';
import { FORM_ERROR } from '#/components/forms/fieldKit/EnhancedForm';
import { FormError, FormLayer } from '#/components/forms/fieldKit/FormLayer';
import { useSaveRecord } from '#/components/forms/fieldKit/useSaveRecord';
import { useSubmitProps } from '#/components/forms/fieldKit/useSubmitProps';
import { useSystem } from '#/library/data/liveQueries';
import { useTracking } from '#/library/tracking/useTracking';
import { useOrganization } from '#/library/user/organizationContext';
import type { ServiceRow } from '#/records/services/list/createBuildServicesQuery';
import { submitSaveSteps } from '#/records/services/steps/submitSaveSteps';
import { readServiceSteps, type StepsFormValues } from '#/records/services/steps/treatmentStep';
import { FormContent } from './FormContent';

const FAILED = 'تعذّر حفظ الخطوات';
const NO_STEPS = 'يجب أن يكون لديك على الأقل خطوة واحدة';

type Props = {
  isOpen: boolean;
  onClose: () => void;
  service: ServiceRow | null | undefined;
};

/** The form that edits the steps of a service, each of which is an appointment of its own. */
export function ManageStepsModal({ isOpen, onClose, service }: Props) {
  const { db } = useSystem();
  const { organizationId } = useOrganization();
  const { trackEvent } = useTracking();
  const customizationId = service?.customization_id;
  const serviceName = service?.display_name || 'الخدمة';

  // Read once at each opening, not by a live query: a colleague's changes must not replace what is being typed.
  const [initialValues, setInitialValues] = useState<StepsFormValues>();
  // React's error boundaries don't catch a rejected promise, so a failed read is kept here and
  // thrown during rendering.
  const [error, setError] = useState<unknown>();
  useEffect(() => {
    if (!isOpen) return;
    // Steps that arrive after the modal was closed, or after another service took its place, are
    // dropped.
    let isOver = false;
    // Clears the steps of the previous opening, which also keeps the layer closed until the new
    // ones are there.
    setInitialValues(undefined);
    readServiceSteps(db, customizationId).then((steps) => !isOver && setInitialValues({ steps }), setError);
    return () => {
      isOver = true;
    };
  }, [db, isOpen, customizationId]);
  if (error) throw error;

  const save = useSaveRecord<StepsFormValues, StepsFormValues>({
    save: async (values, { steps: opened }) => {
      if (!service) return null;
      const { treatment_type_id: treatmentTypeId } = service;
      await submitSaveSteps(db, { ...values, opened, customizationId, treatmentTypeId, organizationId });
      // Comes after the awaited save, so a save that throws is not counted.
      trackEvent('service:managed_steps', { serviceId: treatmentTypeId, stepCount: values.steps.length });
      return values;
    },
    onClose,
    failures: { notStored: FAILED, incomplete: FAILED },
  });
  return (
    <FormLayer
      title={`إدارة خطوات ${serviceName}`}
      isOpen={isOpen && initialValues !== undefined}
      onClose={onClose}
      size="lg"
      testID="service-steps"
      wrapperProps={{
        initialValues,
        // Tells the form that new initial values equal the old ones, so that a new object here
        // doesn't reset what has been typed.
        initialValuesEqual: () => true,
        // A returned object counts as a submission error, so an empty list shows `NO_STEPS` in the
        // footer and never reaches `save`.
        onSubmit: (values, form) => (values.steps.length > 0 ? save(values, form) : { [FORM_ERROR]: NO_STEPS }),
      }}
      footer={<StepsFooter />}
    >
      <FormContent serviceName={serviceName} categoryName={service?.category_name} />
    </FormLayer>
  );
}

function StepsFooter() {
  // Reads the form's state through a hook, which is why the footer is a component rendered inside
  // `FormLayer`.
  const submit = useSubmitProps();
  return (
    <View className="w-full gap-2">
      <FormError />
      <FormButtons
        save={
          <Button {...submit} testID="save-steps">
            <ButtonText>حفظ الخطوات</ButtonText>
          </Button>
        }
        beside={<CancelButton isDisabled={submit.isLoading} />}
      />
    </View>
  );
}
