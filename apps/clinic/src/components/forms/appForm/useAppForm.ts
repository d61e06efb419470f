import { type AnyFormApi, createFormHook } from '@tanstack/react-form';
import { useEffect, useMemo } from 'react';
import { config } from 'zod/v4/core';
import arabic from 'zod/v4/locales/ar.js';
import { fieldContext, formContext } from './contexts';
import { FormFooter } from './FormFooter';
import * as fields from './fields';

// Zod's messages in Arabic: they are shown to people.
config(arabic());

const hook = createFormHook({ fieldContext, formContext, fieldComponents: fields, formComponents: { FormFooter } });

export const { withForm, withFieldGroup } = hook;

/** Makes `handleSubmit` run once at a time: Enter and a press in the same moment must not save twice. */
const submitOnce = (form: AnyFormApi) => {
  const submit = form.handleSubmit;
  let running: Promise<void> | undefined;
  form.handleSubmit = () => {
    running ??= submit().finally(() => {
      running = undefined;
    });
    return running;
  };
};

/**
 * Validates fields again at each change: after a failed submission all of them, since any may correct another's error,
 * and before that those with an error on blur.
 */
const judgeAnewAfterChanges = (form: AnyFormApi) => {
  let values = form.state.values;
  /** Lets an error on blur disappear without another blur. */
  const judgeBlurredAnew = () => {
    for (const name of Object.keys(form.state.fieldMeta)) {
      if (form.getFieldMeta(name)?.errorMap.onBlur) void form.validateField(name, 'blur');
    }
  };
  const { unsubscribe } = form.store.subscribe(() => {
    const { submissionAttempts, canSubmit, isSubmitting } = form.state;
    if (form.state.values === values) return;
    values = form.state.values;
    if (submissionAttempts === 0) queueMicrotask(judgeBlurredAnew);
    if (submissionAttempts === 0 || canSubmit || isSubmitting) return;
    // Deferred, since the changed field first clears its own error, even if the new value is no better.
    queueMicrotask(() => {
      if (form.state.isSubmitting) return;
      void form.validateAllFields('submit');
      void form.validate('submit');
    });
  });
  return unsubscribe;
};

/** Says under a field why the server refused its value, until something is changed. */
export const markFieldInvalid = (form: Pick<AnyFormApi, 'setFieldMeta'>, name: string, message: string) =>
  form.setFieldMeta(name, (meta) => ({
    ...meta,
    errorMap: { ...meta.errorMap, onSubmit: message },
    errorSourceMap: { ...meta.errorSourceMap, onSubmit: 'form' },
  }));

/**
 * A form whose fields are members of it.
 *
 *     const form = useAppForm({ defaultValues: { name: '' }, validators: { onSubmit: schema }, onSubmit: save });
 *     <form.AppField name="name">{(field) => <field.TextField label="الاسم" />}</form.AppField>
 */
export const useAppForm = ((options: never) => {
  const form = hook.useAppForm(options);
  useMemo(() => submitOnce(form as unknown as AnyFormApi), [form]);
  useEffect(() => judgeAnewAfterChanges(form as unknown as AnyFormApi), [form]);
  return form;
}) as unknown as typeof hook.useAppForm;

// biome-ignore format: one value type, and eleven validators that don't matter
// biome-ignore lint/suspicious/noExplicitAny: each form has values of its own
type LooseForm = ReturnType<typeof hook.useAppForm<any, any, any, any, any, any, any, any, any, any, any, any>>;

/** The type of a form for parts that several forms share, which know only their own fields. */
export type AnyAppForm = Pick<
  LooseForm,
  'AppField' | 'store' | 'state' | 'getFieldInfo' | 'getFieldMeta' | 'validateField'
>;
