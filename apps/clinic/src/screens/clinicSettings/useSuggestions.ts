import { useMutation } from '@tanstack/react-query';
import { AI_SUGGESTIONS_DISCLAIMER } from '#/components/ai/suggestionsDisclaimer';
import { showToast } from '#/components/toast';
import { isUnanswered } from '#/library/api/isUnanswered';
import { explainFailure } from '#/library/explainFailure';
import { useCanConnectivity } from '#/library/permissions/connectivityChecker';

type Options<Suggestion> = {
  /** The Arabic name of what is suggested, in the plural and without an article. */
  things: string;
  ask: () => Promise<{ suggestions: readonly Suggestion[] }>;
  /** Adds suggestions to the list, which may have changed since they were requested. */
  add: (suggestions: readonly Suggestion[]) => void;
};

/** Requests suggestions for a list from the server, and shows a message when there are none. */
export const useSuggestions = <Suggestion>({ things, ask, add }: Options<Suggestion>) => {
  const isOnline = useCanConnectivity({ requires: 'online' });
  const needsNetwork = `يلزم الاتصال بالإنترنت لاقتراح ال${things}.`;
  const { mutate, isPending } = useMutation({
    mutationFn: ask,
    retry: false,
    // Without a network the request fails at once instead of waiting for one.
    networkMode: 'always',
    onError: (error) => {
      const text = isUnanswered(error) ? needsNetwork : explainFailure(error, `تعذّر اقتراح ال${things}`);
      showToast({ id: 'no-suggestions', text, tone: 'error' });
    },
  });
  const suggest = () =>
    // Callbacks of `mutate` run only while the component is mounted: nothing is added to a list that was closed.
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
    /** The text beside the button. */
    note: isOnline ? AI_SUGGESTIONS_DISCLAIMER : needsNetwork,
  };
};
