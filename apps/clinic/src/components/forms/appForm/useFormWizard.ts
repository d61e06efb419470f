import type { AnyFormApi } from '@tanstack/react-form';
import { useEffect, useRef } from 'react';
import type { Stepper } from './useStepper';

export type FormWizardStep<Values> = {
  id: string;
  title: string;
  /** The fields that must be valid before the step is left. */
  fields: readonly string[];
  /** Whether the step is needed; by default, it always is. */
  isEnabled?: (values: Values) => boolean;
};

type Options<Values> = {
  form: Pick<AnyFormApi, 'validate' | 'validateAllFields' | 'getFieldMeta' | 'setFieldMeta'>;
  stepper: Stepper;
  steps: readonly FormWizardStep<Values>[];
  values: Values;
};

/** Shows one form step by step; the values decide which steps there are. */
export const useFormWizard = <Values>({ form, stepper, steps, values }: Options<Values>) => {
  const visibleSteps = steps.filter((step) => step.isEnabled?.(values) ?? true);
  const remembered = useRef(0);
  const found = visibleSteps.findIndex((step) => step.id === stepper.currentId);
  // When the current step disappears, the one that takes its place is shown.
  const index = found >= 0 ? found : Math.max(0, Math.min(remembered.current, visibleSteps.length - 1));
  const currentStep = visibleSteps[index];
  const currentId = currentStep?.id;

  useEffect(() => {
    remembered.current = index;
    if (found < 0 && currentId) void stepper.goTo(currentId);
  }, [index, found, currentId, stepper]);

  const next = async () => {
    if (!currentStep) return false;
    await form.validateAllFields('submit');
    await form.validate('submit');
    const isWrong = (name: string) => (form.getFieldMeta(name)?.errors.length ?? 0) > 0;
    if (!currentStep.fields.some(isWrong)) {
      const following = visibleSteps[index + 1];
      return following ? (await stepper.goTo(following.id, { complete: true })).accepted : false;
    }
    for (const name of currentStep.fields) {
      form.setFieldMeta(name, (meta) => ({ ...meta, isTouched: true, isBlurred: true }));
    }
    return false;
  };

  return {
    visibleSteps,
    currentStep,
    position: index + 1,
    isFirst: index === 0,
    isLast: visibleSteps.length > 0 && index === visibleSteps.length - 1,
    next,
    back: () => {
      const previous = visibleSteps[index - 1];
      if (previous) void stepper.goTo(previous.id);
    },
    goTo: (id: string) => {
      if (visibleSteps.some((step) => step.id === id)) void stepper.goTo(id);
    },
    isBehind: (id: string) => visibleSteps.findIndex((step) => step.id === id) < index,
  };
};

export type FormWizard = ReturnType<typeof useFormWizard<never>>;

/** What Enter does in a wizard: on to the next step, and on the last one save. */
export const useWizardEnterKey =
  (form: Pick<AnyFormApi, 'handleSubmit'>, wizard: Pick<FormWizard, 'isLast' | 'next'>) => () =>
    void (wizard.isLast ? form.handleSubmit() : wizard.next());
