import { useRef } from 'react';

type Asking<Answer> = { resolve: (answer: Answer | null) => void; reject?: (error: unknown) => void };

/**
 * For a form that `promiseRender` shows. If saving fails, the form stays open to be corrected. Closing it after that
 * rejects the promise with the failure.
 *
 *     const { answerWith, close } = useFormAnswer({ resolve, reject });
 *     <FormLayer isOpen onClose={close} wrapperProps={{ onSubmit: (values) => answerWith(() => save(values)) }} />
 */
export const useFormAnswer = <Answer>({ resolve, reject }: Asking<Answer>) => {
  const failure = useRef<{ error: unknown }>(undefined);
  return {
    answerWith: async (save: () => Promise<Answer | null>) => {
      try {
        resolve(await save());
      } catch (error) {
        failure.current = { error };
        throw error;
      }
    },
    close: () => (failure.current && reject ? reject(failure.current.error) : resolve(null)),
  };
};
