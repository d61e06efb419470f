import { useRef } from 'react';

type Asking<Answer> = { resolve: (answer: Answer | null) => void; reject?: (error: unknown) => void };

/**
 * For a form that `promiseRender` asks with. A save that fails leaves it open, so that it can be corrected; who gives
 * up after that tells the asker why there is no answer.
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
