/*
 * Ties a layer to a form: the wrapper given to the layer supplies the form's context, handles
 * Enter and watches for the page being unloaded, while `canClose` decides from the form's state
 * whether the layer may go.
 */
import type { AnyFormApi } from '@tanstack/react-form';
import { type ComponentType, type ReactNode, useMemo } from 'react';
import { View } from 'react-native';
import { ResponsiveLayer, type ResponsiveLayerProps } from '#/components/layers/ResponsiveLayer';
import { canLeaveForm } from '../canLeaveForm';
import { SubmitOnEnter } from '../SubmitOnEnter';
import { useAskBeforeUnload } from '../useAskBeforeUnload';

type AppForm = Pick<AnyFormApi, 'handleSubmit' | 'state'> & { AppForm: ComponentType<{ children?: ReactNode }> };
type WrapperProps = { form: AppForm; onSubmit?: () => void };

function FormWrapper({ form, onSubmit, children }: WrapperProps & { children: ReactNode }) {
  // Passed as a function, so that the state is read when the question comes up; this component
  // doesn't subscribe to the form and could hold an old answer.
  useAskBeforeUnload(() => !form.state.isDefaultValue);
  const submit = onSubmit ?? (() => void form.handleSubmit());
  return (
    <form.AppForm>
      <SubmitOnEnter onSubmit={submit}>
        <View className="min-h-0 shrink grow">{children}</View>
      </SubmitOnEnter>
    </form.AppForm>
  );
}

type Props = Omit<ResponsiveLayerProps<WrapperProps>, 'wrapper' | 'wrapperProps'> & {
  form: AppForm;
  /** What Enter does, if not saving. */
  onSubmit?: () => void;
};

/** A layer whose whole content belongs to one form. After saving, the form's `onSubmit` has to close it. */
export function TanStackFormLayer({ form, onSubmit, ...layer }: Props) {
  const wrapperProps = useMemo(() => ({ form, onSubmit }), [form, onSubmit]);
  // A `canClose` among the layer's props replaces this one, as `WizardLayer` does; the wrapper
  // comes after the spread and can't be replaced.
  return (
    <ResponsiveLayer<WrapperProps>
      canClose={() => canLeaveForm({ isSubmitting: form.state.isSubmitting, isDirty: !form.state.isDefaultValue })}
      {...layer}
      wrapper={FormWrapper}
      wrapperProps={wrapperProps}
    />
  );
}
