import { observable } from '@legendapp/state';
import type { SlotSuggestion, SuggestionMode } from '../scheduling/schedulingContext';

export type StartSuggestionsState = {
  suggestions: readonly SlotSuggestion[];
  mode: SuggestionMode;
  /** False until it is known what is free. */
  isReady: boolean;
};

const nothing = (): StartSuggestionsState => ({ suggestions: [], mode: 'datetimes', isReady: false });

/** What the open form was offered. Only that form writes it, and empties it when it closes. */
export const startSuggestions$ = observable(nothing());

/** While a new device still downloads what is booked, nobody knows what is free. */
export const areBookingsArriving$ = observable(false);

/** From when on times are looked for: the chosen preset, and the day that "default" stands for; null is the nearest. */
export const suggestionAnchorKey$ = observable<string>('default');
export const suggestionAnchorDay$ = observable<Date | null>(null);

/** Whether the form shows them: else nobody needs to look for any. */
export const areSuggestionsShown$ = observable(true);

export const emptySuggestions = () => {
  areSuggestionsShown$.set(true);
  startSuggestions$.set(nothing());
  areBookingsArriving$.set(false);
  suggestionAnchorKey$.set('default');
  suggestionAnchorDay$.set(null);
};
