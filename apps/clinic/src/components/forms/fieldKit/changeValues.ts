import type { FormApi } from 'final-form';

/** Changes several values of a form at once, as if somebody had entered them. */
export const changeValues = <Values extends object>(form: FormApi<Values>, values: Partial<NoInfer<Values>>) =>
  form.batch(() => {
    for (const name of Object.keys(values) as (keyof Values)[]) form.change(name, values[name]);
  });
