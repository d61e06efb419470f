import { FORM_ERROR, type FormApi, type Mutator } from 'final-form';
import arrayMutators from 'final-form-arrays';
import type { ReactNode } from 'react';
import { Form, type FormProps, useForm } from 'react-final-form';
import { createLogger } from '#/library/logging/createLogger';
import { isSameContent } from '#/utils/isSameContent';
import { SubmitOnEnter } from '../SubmitOnEnter';
import { hasUnseenWarning } from './formWarnings';
import { saveForm } from './useSubmitProps';

export { FORM_ERROR } from 'final-form';

const logger = createLogger('forms');

// biome-ignore lint/suspicious/noExplicitAny: each form has values of its own
export type FormValues = Record<string, any>;

export type FormOptions = Omit<FormProps<FormValues>, 'children' | 'onSubmit'> & {
  /** Saves; may return errors by field name, and for the whole form under `FORM_ERROR`. */
  onSubmit: (values: FormValues, form: FormApi<FormValues>) => unknown;
  /** The form's error when `onSubmit` throws. */
  failure?: string;
  children?: ReactNode | FormProps<FormValues>['children'];
};

const EnterSaves = ({ children }: { children: ReactNode }) => {
  const form = useForm();
  const save = async () => {
    // Errors are shown at once: after a pause, what is typed to correct them would be saved half-finished.
    if (form.getState().hasValidationErrors || !(await hasUnseenWarning(form))) await saveForm(form);
  };
  return <SubmitOnEnter onSubmit={() => void save()}>{children}</SubmitOnEnter>;
};

/** Clears former submission errors: final-form would show them again when a later attempt fails in a field. */
const forgetRefusal: Mutator = (_, { formState }) => {
  formState.submitErrors = undefined;
  formState.submitError = undefined;
};

/** A final-form form. Its fields, its footer and whatever else needs its values must be inside. */
export const EnhancedForm = ({
  children,
  render = children as never,
  onSubmit,
  failure = 'تعذّر الحفظ. بقي ما أدخلته كما هو، ويمكن إعادة المحاولة.',
  mutators,
  ...options
}: FormOptions) => {
  const body = children ?? render;
  return (
    <Form
      // Compared by content: a new but equal object at each render must not reset what was typed.
      initialValuesEqual={isSameContent}
      mutators={{ ...arrayMutators, forgetRefusal, ...mutators } as never}
      {...options}
      onSubmit={async (values, form) => {
        try {
          return (await onSubmit(values, form)) as never;
        } catch (error) {
          logger.error('A form could not be saved', error);
          return { [FORM_ERROR]: failure };
        }
      }}
      {...(body === undefined
        ? {}
        : {
            render: (state) => (
              <EnterSaves>{typeof body === 'function' ? (body(state) as ReactNode) : body}</EnterSaves>
            ),
          })}
    />
  );
};
