/*
 * Turns typed text into a list of candidates to pick from. The text itself belongs to the parent;
 * the query runs on a settled copy of it, and the results, the highlighting and the empty states
 * all follow that copy rather than the raw input. Below the input there is either the list or
 * exactly one state: no answer, loading, no match, or the invitation to search.
 */
import type { AdminCandidate } from '@quorvelane/superadmin-db/answers';
import SearchX from 'lucide-react-native/icons/search-x';
import UserSearch from 'lucide-react-native/icons/user-search';
import { useCallback } from 'react';
import { View } from 'react-native';
import { ListSearchInput } from '#/components/ListSearchInput';
import { LoadingState } from '#/components/LoadingState';
import { useInitialFocus } from '#/components/layers/initialFocus';
import { InnerList } from '#/components/lists/InnerList';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';
import { isUnansweredQuery, NoAnswerState } from '#/screens/superadmin/frame/NoAnswerState';
import { useSettledText } from '#/screens/superadmin/frame/useSettledText';
import { useAdminCandidates } from '../adminQueries';
import { CandidateRow } from './CandidateRow';

const LARGEST_HEIGHT = 320;
const whom = stateIcon(UserSearch);
const nobody = stateIcon(SearchX);
/**
 * Kept outside the component so that the list gets the same function on every render.
 */
const keyOf = ({ userId }: AdminCandidate) => userId;

type Props = { text: string; onChangeText: (text: string) => void; onSelect: (candidate: AdminCandidate) => void };

/** Searches for people who are no operators yet. */
export function CandidateSearch({ text, onChangeText, onSelect }: Props) {
  // The input shows `text` at once, while everything below it works with `searchTerm`, so the two
  // can differ for a moment during typing.
  const searchTerm = useSettledText(text);
  const query = useAdminCandidates(searchTerm, true);
  // A blank term gives an empty list even if the query still holds data: for '  ' the trimmed term
  // is '', which is falsy, so `[]` is taken. Data that has not arrived yet ends up as `[]` too.
  const found = (searchTerm.trim() && query.data?.data) || [];
  // Changes only with the term or the handler. It is also passed as `extraData`, so a new term,
  // which alters the highlighting but perhaps not the data, still reaches rows that are already
  // shown.
  const renderItem = useCallback(
    ({ item, index }: { item: AdminCandidate; index: number }) => (
      <CandidateRow
        candidate={item}
        searchTerm={searchTerm}
        variant={index % 2 === 1 ? 'odd' : 'even'}
        onSelect={onSelect}
      />
    ),
    [searchTerm, onSelect],
  );
  // The order of the checks matters once nothing was found. A failed search must not read as "no
  // results", and placeholder data that is empty belongs to an earlier term, so it counts as
  // loading. Only then does a non-blank term mean that nobody matches.
  return (
    <View testID="promote-admin-search" className="gap-3">
      <View className="flex-row px-4">
        <ListSearchInput
          ref={useInitialFocus()}
          placeholder="بحث"
          value={text}
          onChangeText={onChangeText}
          isBusy={query.isFetching}
          className="max-w-none"
          testID="admin-candidate-search"
        />
      </View>
      {found.length > 0 ? (
        <InnerList
          label="نتائج البحث"
          maxHeight={LARGEST_HEIGHT}
          data={found}
          keyExtractor={keyOf}
          renderItem={renderItem}
          extraData={renderItem}
          estimatedItemSize={56}
          keyboardShouldPersistTaps="handled"
        />
      ) : (
        <View className="min-h-60 justify-center px-4 pb-4">
          {searchTerm.trim() && isUnansweredQuery(query) ? (
            <NoAnswerState query={query} title="تعذّر البحث" />
          ) : query.isLoading || query.isPlaceholderData ? (
            <LoadingState />
          ) : searchTerm.trim() ? (
            <NonIdealState
              variant="compact"
              icon={nobody}
              title="لا نتائج"
              subtitle="لا يوجد مستخدم مطابق ليس مشرفًا بالفعل"
              action={{ label: 'إزالة البحث', variant: 'link', onPress: () => onChangeText('') }}
            />
          ) : (
            <NonIdealState
              variant="compact"
              icon={whom}
              title="ابحث عن مستخدم"
              subtitle="اكتب اسمًا أو بريدًا للبحث عن المستخدم المراد ترقيته"
            />
          )}
        </View>
      )}
    </View>
  );
}
