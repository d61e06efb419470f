import type { Permission } from '@quorvelane/domain/permissions';
import type { ComponentProps } from 'react';
import { View } from 'react-native';
import { canLeaveForm } from '../canLeaveForm';
import { TanStackFormLayer } from './TanStackFormLayer';
import { type FormWizard, useWizardEnterKey } from './useFormWizard';
import { WizardFooter, WizardStepIndicator } from './wizardParts';

type LayerProps = ComponentProps<typeof TanStackFormLayer>;

type Props = Omit<LayerProps, 'onSubmit' | 'footer' | 'useScrollView' | 'size' | 'className'> & {
  wizard: FormWizard;
  /** Must set the layer's height, so that it stays the same from step to step. */
  className: string;
  submitLabel: string;
  backLabel?: string;
  /** The operator's right that saving takes. */
  stepUp?: Permission;
  error?: string | null;
};

/** A form in steps, in a layer of its own. Its children are the current step, and scroll by themselves. */
export function WizardLayer({ wizard, submitLabel, backLabel, stepUp, error, children, ...layer }: Props) {
  const { form, onClose } = layer;
  const canClose =
    layer.canClose ??
    (() => canLeaveForm({ isSubmitting: form.state.isSubmitting, isDirty: !form.state.isDefaultValue }));
  return (
    <TanStackFormLayer
      {...layer}
      size="lg"
      canClose={canClose}
      onSubmit={useWizardEnterKey(form, wizard)}
      useScrollView={false}
      footer={
        <View className="flex-1">
          <WizardFooter
            isFirst={wizard.isFirst}
            isLast={wizard.isLast}
            onNext={wizard.next}
            onBack={wizard.back}
            onCancel={async () => {
              if (await canClose()) onClose?.();
            }}
            backLabel={backLabel}
            submitLabel={submitLabel}
            stepUp={stepUp}
            error={error ?? undefined}
          />
        </View>
      }
    >
      <View className="px-4">
        <WizardStepIndicator steps={wizard.visibleSteps} position={wizard.position} onGoTo={wizard.goTo} />
      </View>
      {children}
    </TanStackFormLayer>
  );
}
