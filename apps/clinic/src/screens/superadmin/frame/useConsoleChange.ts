import { useMutation } from '@tanstack/react-query';

/**
 * A mutation by an operator, and what has to be loaded again after it. Without a connection it fails at once: a change
 * that the operator has given up must not be made later.
 */
export const useConsoleChange = <Input, Answer>(
  change: (input: Input) => Promise<Answer>,
  refresh?: (input: Input) => unknown,
) =>
  useMutation({
    mutationFn: (input: Input) => change(input),
    networkMode: 'always',
    onSuccess: (_, input) => refresh?.(input),
    // A refusal often means that another operator has made the change already: the page must show that.
    onError: (_, input) => void refresh?.(input),
  });
