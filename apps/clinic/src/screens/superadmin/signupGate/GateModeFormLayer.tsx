/*
 * Lets an operator choose one of the gate's modes and give a reason, then sends both in a single
 * mutation. The radio buttons and the validation are both built from GATE_MODES, so a mode that is
 * offered is also one that the schema accepts. A successful save empties the form and closes the
 * layer, while a failed one leaves the layer open with its values and shows the message in the
 * footer.
 */
import { GATE_MODES, type GateMode } from '@quorvelane/superadmin-db/signUpGate';
import { z } from 'zod';
import { TanStackFormLayer } from '#/components/forms/appForm/TanStackFormLayer';
import { useAppForm } from '#/components/forms/appForm/useAppForm';
import { errorMessage } from '#/components/forms/errorMessage';
import { useFormError } from '#/components/forms/useFormError';
import { Text } from '#/components/Text';
import { useSetSignupGateMode } from './gateData';
import { GATE_MODE_DESCRIPTIONS, GATE_MODE_LABELS, reasonSchema } from './gateTexts';

const schema = z.object({ mode: z.enum(GATE_MODES), reason: reasonSchema('اكتب سبب التغيير') });

/**
 * Keeps the order of GATE_MODES and joins each mode's name to its explanation. The test ID carries
 * the raw value, so shadow becomes gate-mode-shadow.
 */
const options = GATE_MODES.map((value) => ({
  value,
  label: `${GATE_MODE_LABELS[value]} — ${GATE_MODE_DESCRIPTIONS[value]}`,
  testID: `gate-mode-${value}`,
}));

type Props = { currentMode: GateMode; isOpen: boolean; onClose: () => void };

/** Chooses the gate's mode. Closing the form keeps what was typed. */
export function GateModeFormLayer({ currentMode, isOpen, onClose }: Props) {
  const { error, setError, clearError } = useFormError();
  const { mutateAsync } = useSetSignupGateMode();
  // The defaults follow the mode that the parent passes in, and a reset returns to them, with an
  // empty reason.
  const form = useAppForm({
    defaultValues: { mode: currentMode, reason: '' },
    validators: { onSubmit: schema },
    onSubmit: async ({ value }) => {
      clearError();
      try {
        // A rejected call jumps to the catch block, which skips the reset and the closing, so the
        // operator can retry without typing the reason again.
        await mutateAsync(value);
        form.reset();
        onClose();
      } catch (failure) {
        setError(errorMessage(failure, 'تعذّر تغيير الوضع'));
      }
    },
  });
  // canClose reads the form's state at the moment it is called, so the layer refuses to close
  // while a submission is still running.
  return (
    <TanStackFormLayer
      form={form}
      title="وضع بوّابة التسجيل"
      isOpen={isOpen}
      onClose={onClose}
      canClose={() => !form.state.isSubmitting}
      footer={<form.FormFooter error={error ?? undefined} />}
      testID="gate-mode"
    >
      <form.AppField name="mode">{(field) => <field.RadioGroupField label="الوضع" options={options} />}</form.AppField>
      <form.AppField name="reason">
        {(field) => (
          <field.TextAreaField
            label="السبب"
            placeholder="بعد مراجعة سجلّ أسبوع من «كان سيُرفض»"
            autoFocus
            testID="gate-mode-reason"
          />
        )}
      </form.AppField>
      <Text className="text-typography-500 text-xs">يسري التغيير خلال دقيقة على كل محاولة تسجيل جديدة.</Text>
    </TanStackFormLayer>
  );
}
