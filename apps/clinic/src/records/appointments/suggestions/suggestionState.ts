import { observable } from '@legendapp/state';
import type { SlotSuggestion, SuggestionMode } from '../scheduling/schedulingContext';

export type StartSuggestionsState = {
  suggestions: readonly SlotSuggestion[];
  mode: SuggestionMode;
  /** False until the free times have been computed. */
  isReady: boolean;
};

const nothing = (): StartSuggestionsState => ({ suggestions: [], mode: 'datetimes', isReady: false });

/** The suggestions for the open form. Only that form writes them, and clears them when it closes. */
export const startSuggestions$ = observable(nothing());

/** Whether a new device still downloads appointments. Until it has them, free times are unknown. */
export const areBookingsArriving$ = observable(false);

/** The key of the chosen `AnchorPreset`, and the day for which `default` stands; null is today. */
export const suggestionAnchorKey$ = observable<string>('default');
export const suggestionAnchorDay$ = observable<Date | null>(null);

/** Whether the form shows suggestions. If not, they are computed only where the best one is filled in. */
export const areSuggestionsShown$ = observable(true);

export const emptySuggestions = () => {
  areSuggestionsShown$.set(true);
  startSuggestions$.set(nothing());
  areBookingsArriving$.set(false);
  suggestionAnchorKey$.set('default');
  suggestionAnchorDay$.set(null);
};
