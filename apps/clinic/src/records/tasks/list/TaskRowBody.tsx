/*
 * Draws the text part of a task's row. Both texts go through `SearchHighlightedText`, which gets
 * the marked version, if there is one, along with the plain text and the search term. The
 * description takes up to two lines, or one if it has marked matches; notes that are blank and
 * have no marked version are left out.
 */
import { View } from 'react-native';
import { SearchHighlightedText } from '#/components/HighlightedText';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { mergeClasses } from '#/utils/mergeClasses';

type Props = {
  taskId: string;
  description: string;
  /** Empty where there are none. */
  notes: string;
  /** The texts with the matches of the search marked. */
  highlightedDescription?: string;
  highlightedNotes?: string;
  trimmedSearch: string;
  /**
   * Greys and strikes through the description; the notes look the same either way.
   */
  isCompleted: boolean;
};

/** A task's description, and below it the notes. */
export const TaskRowBody = ({
  taskId,
  description,
  notes,
  highlightedDescription,
  highlightedNotes,
  trimmedSearch,
  isCompleted,
}: Props) => (
  <>
    <SearchHighlightedText
      textComponent={SensitiveText}
      text={description}
      preHighlighted={highlightedDescription}
      searchTerm={trimmedSearch}
      numberOfLines={highlightedDescription ? 1 : 2}
      className={mergeClasses('font-medium', isCompleted && 'text-typography-500 line-through')}
    />
    {(highlightedNotes || notes.trim()) && (
      <View className="mt-0.5">
        <SearchHighlightedText
          textComponent={SensitiveText}
          text={notes}
          preHighlighted={highlightedNotes}
          searchTerm={trimmedSearch}
          numberOfLines={3}
          testID={`task-row-notes-${taskId}`}
          className="text-typography-500 text-xs"
        />
      </View>
    )}
  </>
);
