/*
 * Lays out the items of a questionnaire, as fields to fill in or as answers in text. `ItemList`
 * picks the items to show and renders each one, and a group renders an `ItemList` of its own, so
 * the two call each other down to the innermost questions.
 */
import { createContext, memo, useContext } from 'react';
import { View } from 'react-native';
import { Text } from '#/components/Text';
import { mergeClasses } from '#/utils/mergeClasses';
import type { QuestionnaireItem } from '../questionnaire/questionnaire';
import { Answer } from './Answer';
import { Question } from './Question';

type Props = {
  item: QuestionnaireItem;
  readOnly: boolean;
};

/** One question, or a group of them. */
export const QuestionnaireItemRenderer = memo(({ item, readOnly }: Props) => {
  // Has to come first: a group can be read-only itself, and must still render its children.
  if (item.type === 'group') return <Group {...{ item, readOnly }} />;
  // Such an item stays text even while the rest of the form is filled in.
  if (item.readOnly)
    return (
      <View className="w-1/2 pe-4 pb-4 md:w-1/4">
        <Answer item={item} />
      </View>
    );
  if (readOnly)
    return (
      <View className={mergeClasses('w-full pe-4 pb-4', item.type !== 'text' && 'md:w-1/2')}>
        <Answer item={item} hasChoices />
      </View>
    );
  return (
    <View className="w-full pe-4">
      <Question item={item} />
    </View>
  );
});

/**
 * The item's own `readOnly` changes only the look of the group. Its children get the `readOnly` of
 * the whole form.
 */
function Group({ item: { text, readOnly: isInfo, item: children = [] }, readOnly }: Props) {
  return (
    <View className="w-full pe-4">
      <View className={isInfo ? 'mb-4 border-outline-200 border-b' : 'pt-2'}>
        {text ? (
          <Text
            role="heading"
            aria-level={3}
            className={mergeClasses('pb-2 font-semibold', isInfo ? 'text-sm text-typography-700' : 'text-base')}
          >
            {text}
          </Text>
        ) : null}
        <ItemList items={children} readOnly={readOnly} />
      </View>
    </View>
  );
}

/**
 * The `linkId`s of the items that are shown now. Only `ItemList` reads it, so that items that stay don't render again.
 */
export const ShownItemsContext = createContext<ReadonlySet<string>>(new Set());

export function ItemList({ items, readOnly }: { items: readonly QuestionnaireItem[]; readOnly: boolean }) {
  // Without a provider the set is empty, and nothing is rendered. The negative margin below makes
  // up for the `pe-4` of each item, so that rows end flush with the edge.
  const shown = useContext(ShownItemsContext);
  return (
    <View className="-me-4 flex-row flex-wrap">
      {items
        .filter(({ linkId }) => shown.has(linkId))
        .map((item) => (
          <QuestionnaireItemRenderer key={item.linkId} item={item} readOnly={readOnly} />
        ))}
    </View>
  );
}
