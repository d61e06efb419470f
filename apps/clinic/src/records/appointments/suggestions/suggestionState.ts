import { observable } from '@legendapp/state';
import type { SlotSuggestion, SuggestionMode } from '../scheduling/schedulingContext';

export type StartSuggestionsState = { suggestions: readonly SlotSuggestion[]; mode: SuggestionMode };

/** What the open form was offered. Only that form writes it, and empties it when it closes. */
export const startSuggestions$ = observable<StartSuggestionsState>({ suggestions: [], mode: 'datetimes' });

/** From when on times are looked for: the chosen preset, and the day that it leads to. */
export const suggestionAnchorKey$ = observable<string>('default');
export const suggestionAnchorDay$ = observable<Date | null>(null);
