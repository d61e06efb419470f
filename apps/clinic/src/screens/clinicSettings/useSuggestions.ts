import { useMutation } from '@tanstack/react-query';
import { AI_SUGGESTIONS_DISCLAIMER } from '#/components/ai/suggestionsDisclaimer';
import { showToast } from '#/components/toast';
import { isUnanswered } from '#/library/api/isUnanswered';
import { explainFailure } from '#/library/explainFailure';
import { useCanConnectivity } from '#/library/permissions/connectivityChecker';

type Options<Suggestion> = {
  /** What is suggested, in the plural and without an article. */
  things: string;
  ask: () => Promise<{ suggestions: readonly Suggestion[] }>;
  /** The list may have changed while they were on their way. */
  add: (suggestions: readonly Suggestion[]) => void;
};

/** Asks the server what a list may still lack, and says why nothing came. */
export const useSuggestions = <Suggestion>({ things, ask, add }: Options<Suggestion>) => {
  const isOnline = useCanConnectivity({ requires: 'online' });
  const needsNetwork = `يلزم الاتصال بالإنترنت لاقتراح ال${things}.`;
  const { mutate, isPending } = useMutation({
    mutationFn: ask,
    retry: false,
    // Without a connection it fails at once, and doesn't wait for one.
    networkMode: 'always',
    onError: (error) => {
      const text = isUnanswered(error) ? needsNetwork : explainFailure(error, `تعذّر اقتراح ال${things}`);
      showToast({ id: 'no-suggestions', text, tone: 'error' });
    },
  });
  const suggest = () =>
    // Heard only while the list is still there.
    mutate(undefined, {
      onSuccess: ({ suggestions }) => {
        if (suggestions.length > 0) add(suggestions);
        else showToast({ id: 'no-more-suggestions', text: `لا ${things} أخرى لاقتراحها`, tone: 'warning' });
      },
    });
  return {
    suggest,
    isSuggesting: isPending,
    isOnline,
    /** Stands beside the button. */
    note: isOnline ? AI_SUGGESTIONS_DISCLAIMER : needsNetwork,
  };
};
