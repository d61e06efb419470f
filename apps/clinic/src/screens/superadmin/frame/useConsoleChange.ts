import { useMutation } from '@tanstack/react-query';

/**
 * Something that operators change, and what has to be read again then. Without a connection it fails at once: a change that
 * somebody has given up must not be made later.
 */
export const useConsoleChange = <Input, Answer>(
  change: (input: Input) => Promise<Answer>,
  refresh?: (input: Input) => unknown,
) =>
  useMutation({
    mutationFn: (input: Input) => change(input),
    networkMode: 'always',
    onSuccess: (_, input) => refresh?.(input),
    // Refused is often what another operator has done already: the page must not go on offering it.
    onError: (_, input) => void refresh?.(input),
  });
