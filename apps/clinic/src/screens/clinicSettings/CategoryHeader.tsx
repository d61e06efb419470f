import type { Ability } from '@quorvelane/domain/permissions';
import Pencil from 'lucide-react-native/icons/pencil';
import { View } from 'react-native';
import { IconButton } from '#/components/IconButton';
import { ProtectedButton } from '#/components/permissions/ProtectedButton';
import { RowNameContext } from '#/components/rowName';
import { Text } from '#/components/Text';

export type CategoryHeading = { type: 'header'; categoryId: string | null; categoryName: string };

type Props = {
  category: CategoryHeading;
  /** The permission to rename the category. */
  ability: Ability;
  editLabel?: string;
  /** For the copy that is pinned above the list: Tab skips its button, since the header in the list has it too. */
  isPinned?: boolean;
  /** Without it, there is no button for renaming. */
  onEdit?: (category: CategoryHeading) => void;
};

/** The header above the services of one category, in the clinic's list or a lab's. */
export const CategoryHeader = ({ category, ability, editLabel = 'تعديل', isPinned, onEdit }: Props) => (
  <View
    pointerEvents="box-none"
    className="min-h-10 flex-row items-center justify-between gap-3 border-outline-200 border-b bg-background-100 px-4 py-1"
  >
    <View pointerEvents="none" className="min-w-0 flex-1">
      <Text role="heading" className="font-medium text-sm text-typography-700">
        {category.categoryName}
      </Text>
    </View>
    {category.categoryId && onEdit && (
      <RowNameContext value={category.categoryName}>
        <View className="rtl:-scale-x-100">
          <ProtectedButton
            as={IconButton}
            ability={ability}
            icon={Pencil}
            look="row"
            label={editLabel}
            tabIndex={isPinned ? -1 : 0}
            onPress={() => onEdit(category)}
            testID={`edit-category-${category.categoryId}`}
          />
        </View>
      </RowNameContext>
    )}
  </View>
);
