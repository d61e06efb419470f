/*
 * Shows two ways to build a form inside a layer, with nothing sent to a server. The record form
 * hands its initial values and submit handler to the layer, and its fields bind to values by name;
 * its submit is made to fail on alternate attempts. The invite wizard creates its own form, then
 * combines that form with a stepper, so the current values decide which steps exist and the
 * current step decides which fields are mounted. Each form keeps its own open state, and both
 * confirm success through the same toast.
 */
import { useStore } from '@tanstack/react-form';
import { useState } from 'react';
import { View } from 'react-native';
import { z } from 'zod';
import { Button, ButtonText } from '#/components/Button';
import { TanStackFormLayer } from '#/components/forms/appForm/TanStackFormLayer';
import { useAppForm } from '#/components/forms/appForm/useAppForm';
import { type FormWizardStep, useFormWizard, useWizardEnterKey } from '#/components/forms/appForm/useFormWizard';
import { useStepper } from '#/components/forms/appForm/useStepper';
import { WizardFooter, WizardStepIndicator } from '#/components/forms/appForm/wizardParts';
import { AmountCurrencyField } from '#/components/forms/fieldKit/AmountCurrencyField';
import { MultiSelectField, SelectField } from '#/components/forms/fieldKit/choiceFields';
import { PlainDateFieldISO, PlainTimeField } from '#/components/forms/fieldKit/dateFields';
import { FORM_ERROR } from '#/components/forms/fieldKit/EnhancedForm';
import { Footer, FormLayer } from '#/components/forms/fieldKit/FormLayer';
import { PhoneNumberArrayField } from '#/components/forms/fieldKit/phoneFields';
import { TextAreaField, TextField } from '#/components/forms/fieldKit/textFields';
import { CheckboxField, ColorPickerField, NumberInputField } from '#/components/forms/fieldKit/valueFields';
import { required } from '#/components/forms/validators';
import type { TriggerProps } from '#/components/layers/ResponsiveLayer';
import { Text } from '#/components/Text';
import { showToast } from '#/components/toast';
import type { AmountValue } from '#/utils/evaluateExpression';
import { pause } from '#/utils/pause';
import type { PlainTime } from '#/utils/plainDates';
import { Sample } from './Sample';

/**
 * The name serves as both key and visible text, so two services with the same name would collide
 * in the select and in the labels field, which share this list.
 */
const services = ['حشوة', 'قلع', 'تاج زيركون'].map((name) => ({ key: name, textValue: name }));
/**
 * Curried: the first call fixes the title, and the returned function is what a layer calls with
 * its trigger props. Those props are spread after `variant`, so a layer that passes its own
 * variant would win.
 */
const opener = (title: string) => (trigger: TriggerProps) => (
  <Button variant="outline" {...trigger}>
    <ButtonText>{title}</ButtonText>
  </Button>
);
const saved = () => showToast({ id: 'sample-form', text: 'حُفظ النموذج' });

export const FormsSection = () => (
  <Sample title="نموذج كامل، ومعالج بخطوات">
    <RecordForm />
    <InviteWizard />
  </Sample>
);

/**
 * The keys that are not optional (`phone_numbers`, `currency`, `labels`) are exactly the ones
 * `initialValues` supplies below. A new required key needs a starting value there too.
 */
type SampleValues = {
  name?: string;
  service?: string;
  phone_numbers: string[];
  amount?: AmountValue;
  currency: string;
  paid_at?: string;
  starts_at?: PlainTime;
  minutes?: number;
  labels: string[];
  notes?: string;
  is_done?: boolean;
  hex_color?: string;
};

function RecordForm() {
  const [isOpen, setIsOpen] = useState(false);
  // Counts the submits that reached the handler. It lives here and not in the form's values, so
  // closing and reopening the layer does not restart the count while this component stays mounted.
  const [tries, setTries] = useState(0);
  return (
    <FormLayer
      title="إضافة معالجة"
      size="lg"
      testID="sample-form"
      isOpen={isOpen}
      onOpen={() => setIsOpen(true)}
      onClose={() => setIsOpen(false)}
      trigger={opener('نموذج')}
      wrapperProps={{
        initialValues: { phone_numbers: [''], currency: 'USD', labels: [] },
        // `tries` is the value captured by the render, so `setTries` does not change what the
        // check below reads. First submit: `tries` is 0, the count becomes 1, and 0 % 2 === 0
        // returns the error. Second submit: `tries` is 1, so the toast appears and `undefined` is
        // returned.
        onSubmit: async () => {
          await pause(300);
          setTries(tries + 1);
          // A failed save is reported by returning an object under `FORM_ERROR`, not by throwing,
          // so the message belongs to the form as a whole and not to one field.
          if (tries % 2 === 0) return { [FORM_ERROR]: 'حدث خطأ أثناء حفظ المعالجة' };
          saved();
          return undefined;
        },
      }}
      footer={<Footer onClose={() => setIsOpen(false)} />}
    >
      <TextField<SampleValues> name="name" label="الاسم" validate={required} testID="sample-name" />
      <SelectField<SampleValues>
        name="service"
        label="الخدمة"
        items={services}
        validate={required}
        testID="sample-service"
      />
      <AmountCurrencyField<SampleValues>
        label="المبلغ"
        amountName="amount"
        currencyName="currency"
        validateAmount={required}
        testID="sample-amount"
      />
      <PhoneNumberArrayField<SampleValues> name="phone_numbers" multiple optional testID="sample-phone" />
      <PlainDateFieldISO<SampleValues> name="paid_at" label="تاريخ الدفعة" isClearable />
      <PlainTimeField<SampleValues> name="starts_at" label="من" />
      <NumberInputField<SampleValues> name="minutes" label="المدّة" unit="د" min={0} longPressStep={10} />
      <MultiSelectField<SampleValues> name="labels" label="الوسوم" items={services} />
      <TextAreaField<SampleValues> name="notes" label="ملاحظة" helperText="لا يراها المريض" />
      <CheckboxField<SampleValues> name="is_done" label="منتهية" />
      <ColorPickerField<SampleValues> name="hex_color" label="اللون" />
    </FormLayer>
  );
}

/**
 * `value` is what ends up in `Invite.roles`. That field is a plain `string[]`, so renaming
 * 'doctor' here without changing the test in `steps` would compile and silently drop the note
 * step.
 */
const roles = [
  { value: 'doctor', label: 'طبيب', description: 'يرى مرضاه ومواعيده.' },
  { value: 'assistant', label: 'مساعد', description: 'يرتّب المواعيد.' },
];
type Invite = { name: string; phone: string; roles: string[]; note: string };
/**
 * The ids must match the comparisons in the wizard's JSX and the 'person' passed to `goTo`. The
 * note step depends on the answers: roles ['assistant'] leave two steps, while ['assistant',
 * 'doctor'] give three.
 */
const steps: readonly FormWizardStep<Invite>[] = [
  { id: 'person', title: 'الشخص', fields: ['name', 'phone'] },
  { id: 'roles', title: 'الأدوار', fields: ['roles'] },
  { id: 'note', title: 'رسالة', fields: [], isEnabled: (values) => values.roles.includes('doctor') },
];
/**
 * The name is trimmed before its length is checked, so a name of spaces fails. The phone rule
 * counts characters, not digits. An empty note passes, which matters because the note step may not
 * have been shown.
 */
const inviteSchema = z.object({
  name: z.string().trim().min(1, 'اكتب الاسم'),
  phone: z.string().min(8, 'اكتب رقم الهاتف'),
  roles: z.array(z.string()).min(1, 'اختر دورًا واحدًا على الأقل'),
  note: z.string(),
});
const defaultValues: Invite = { name: '', phone: '', roles: [], note: '' };

function InviteWizard() {
  const [isOpen, setIsOpen] = useState(false);
  const stepper = useStepper(steps);
  // Used for cancelling, closing and finishing, so the next opening starts with empty values on
  // the first step. `form` is declared further down; that works because `close` runs after the
  // render has initialised it, whereas calling it right here would throw.
  const close = () => {
    setIsOpen(false);
    form.reset();
    void stepper.goTo('person');
  };
  const form = useAppForm({
    defaultValues,
    validators: { onSubmit: inviteSchema },
    // Runs once the whole of `inviteSchema` has passed. `close` also resets the form, so code that
    // needs the entered values has to read them before that call.
    onSubmit: async () => {
      saved();
      close();
    },
  });
  // Subscribes the component to the form's values. Without it, ticking a role would not render
  // this component again, and the list of enabled steps would be worked out from old answers.
  const values = useStore(form.store, (state) => state.values);
  // `as never` switches off type checking for this argument, so the compiler will not notice if
  // the form and `steps` stop agreeing on field names.
  const wizard = useFormWizard({ form: form as never, stepper, steps, values });
  const onEnter = useWizardEnterKey(form, wizard);
  return (
    <TanStackFormLayer
      form={form}
      title="دعوة عضو"
      testID="sample-wizard"
      isOpen={isOpen}
      onOpen={() => setIsOpen(true)}
      onClose={close}
      onSubmit={onEnter}
      trigger={opener('خطوات')}
      footer={
        <View className="flex-1">
          <WizardFooter
            isFirst={wizard.isFirst}
            isLast={wizard.isLast}
            onNext={wizard.next}
            onBack={wizard.back}
            onCancel={close}
            submitLabel="إرسال الدعوة"
          />
        </View>
      }
    >
      <View className="gap-4">
        <WizardStepIndicator steps={wizard.visibleSteps} position={wizard.position} onGoTo={wizard.goTo} />
        {wizard.currentStep?.id === 'person' && (
          <View>
            <form.AppField name="name">
              {(field) => <field.TextField label="الاسم" testID="invite-name" />}
            </form.AppField>
            <form.AppField name="phone">
              {(field) => <field.PhoneField label="الهاتف" testID="invite-phone" />}
            </form.AppField>
          </View>
        )}
        {wizard.currentStep?.id === 'roles' && (
          <form.AppField name="roles">
            {(field) => <field.CheckboxGroupField label="الأدوار" variant="tile" options={roles} />}
          </form.AppField>
        )}
        {wizard.currentStep?.id === 'note' && (
          <form.AppField name="note">{(field) => <field.TextAreaField label="رسالة" isOptional />}</form.AppField>
        )}
        <Text className="text-typography-500 text-xs">تُرسل الدعوة مرّة واحدة في النهاية.</Text>
      </View>
    </TanStackFormLayer>
  );
}
