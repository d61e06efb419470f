import { Redirect, useRouter } from 'expo-router';
import { useState } from 'react';
import { ScrollView, View } from 'react-native';
import { Button, ButtonText } from '../../components/Button';
import { ProtectedScreen } from '../../components/permissions/ProtectedScreen';
import { ScreenHeader } from '../../components/ScreenHeader';
import { Text } from '../../components/Text';
import { TextField } from '../../components/TextField';
import { useSystem } from '../../library/data/liveQueries';
import { createLogger } from '../../library/logging/createLogger';
import { useNullableOrganization } from '../../library/user/organizationContext';
import { submitPatient } from './submitPatient';

const logger = createLogger('NewPatient');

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
  const { db } = useSystem();
  const [values, setValues] = useState({ first_name: '', last_name: '', org_local_id: '' });
  const [errors, setErrors] = useState<{ first_name?: string; form?: string }>({});
  const [isBusy, setIsBusy] = useState(false);

  const field = (name: keyof typeof values) => ({
    value: values[name],
    onChangeText: (text: string) => setValues((current) => ({ ...current, [name]: text })),
  });

  const save = async () => {
    if (isBusy) return;
    if (!values.first_name.trim()) return setErrors({ first_name: 'اكتب اسم المريض' });
    setIsBusy(true);
    try {
      await submitPatient(db, { organizationId, values });
      router.dismissTo('/patients');
    } catch (error) {
      logger.error('The patient was not saved', error);
      setErrors({ form: 'تعذّر حفظ المريض. ما كتبته ما زال هنا؛ حاول مرة أخرى.' });
      setIsBusy(false);
    }
  };

  return (
    <ScrollView
      className="flex-1 bg-background-0"
      contentContainerClassName="mx-auto w-full max-w-160 pb-8"
      keyboardShouldPersistTaps="handled"
    >
      <ScreenHeader title="مريض جديد" />
      <View className="px-4 pt-2">
        <TextField label="الاسم الأول" autoFocus error={errors.first_name} {...field('first_name')} />
        <TextField label="الكنية" {...field('last_name')} />
        <TextField label="رقم الملف" onSubmitEditing={save} {...field('org_local_id')} />
        {errors.form ? (
          <Text role="alert" className="mb-4 text-error-600 text-sm">
            {errors.form}
          </Text>
        ) : null}
        <Button className="min-w-28 self-end" isLoading={isBusy} onPress={save} testID="save-patient-button">
          <ButtonText>حفظ</ButtonText>
        </Button>
      </View>
    </ScrollView>
  );
}
