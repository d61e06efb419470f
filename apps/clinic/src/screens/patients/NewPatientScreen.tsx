import { Redirect, useRouter } from 'expo-router';
import { ScrollView, View } from 'react-native';
import { Button, ButtonText } from '../../components/Button';
import { EnhancedForm, FORM_ERROR } from '../../components/forms/fieldKit/EnhancedForm';
import { FormError } from '../../components/forms/fieldKit/FormLayer';
import { PhoneNumberArrayField } from '../../components/forms/fieldKit/phoneFields';
import { TextField } from '../../components/forms/fieldKit/textFields';
import { useSubmitProps } from '../../components/forms/fieldKit/useSubmitProps';
import { required } from '../../components/forms/validators';
import { ProtectedScreen } from '../../components/permissions/ProtectedScreen';
import { ScreenHeader } from '../../components/ScreenHeader';
import { useSystem } from '../../library/data/liveQueries';
import { createLogger } from '../../library/logging/createLogger';
import { useOrganizationCountry } from '../../library/patientPhoneNumbers/useOrganizationCountry';
import { useNullableOrganization } from '../../library/user/organizationContext';
import { type PatientValues, submitPatient } from './record/submitPatient';

const logger = createLogger('NewPatient');
const initialValues = { phone_numbers: [''] };

export function NewPatientScreen() {
  const { organizationId } = useNullableOrganization();
  return organizationId ? (
    <ProtectedScreen ability={{ on: 'patients', action: 'add' }}>
      <NewPatient organizationId={organizationId} />
    </ProtectedScreen>
  ) : (
    <Redirect href="/patients" />
  );
}

function NewPatient({ organizationId }: { organizationId: string }) {
  const router = useRouter();
  const country = useOrganizationCountry();
  const { db } = useSystem();

  const save = async (values: PatientValues) => {
    try {
      await submitPatient(db, {
        organizationId,
        values,
        isNew: true,
        initialLabelIds: [],
        defaultCountry: country,
      });
    } catch (error) {
      logger.error('The patient was not saved', error);
      return { [FORM_ERROR]: 'تعذّر حفظ المريض. ما كتبته ما زال هنا؛ حاول مرة أخرى.' };
    }
    router.dismissTo('/patients');
    return undefined;
  };

  return (
    <ScrollView
      className="flex-1 bg-background-0"
      contentContainerClassName="mx-auto w-full max-w-160 pb-8"
      keyboardShouldPersistTaps="handled"
    >
      <ScreenHeader title="مريض جديد" />
      <EnhancedForm initialValues={initialValues} onSubmit={(values) => save(values as PatientValues)}>
        <PatientFields />
      </EnhancedForm>
    </ScrollView>
  );
}

function PatientFields() {
  const submit = useSubmitProps();
  return (
    <View className="px-4 pt-2">
      <TextField
        name="first_name"
        label="الاسم الأول"
        validate={required}
        autoFocus
        onSubmitEditing={submit.onPress}
        testID="patient-first-name"
      />
      <TextField name="last_name" label="الكنية" onSubmitEditing={submit.onPress} />
      <PhoneNumberArrayField multiple optional testID="patient-phone" />
      <TextField name="org_local_id" label="رقم الملف" onSubmitEditing={submit.onPress} />
      <FormError />
      <Button className="mt-2 min-w-28 self-end" testID="save-patient-button" {...submit}>
        <ButtonText>حفظ</ButtonText>
      </Button>
    </View>
  );
}
