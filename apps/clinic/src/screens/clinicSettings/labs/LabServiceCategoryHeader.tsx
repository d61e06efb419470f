/*
 * Renders the heading of a category in the list of lab services, with a pencil button for renaming
 * where that is possible. The same heading can also be drawn as a pinned copy over the list.
 */
import Pencil from 'lucide-react-native/icons/pencil';
import { View } from 'react-native';
import { IconButton } from '../../../components/IconButton';
import { Text } from '../../../components/Text';
import type { CategoryHeading } from './labServiceRows';

type Props = {
  category: CategoryHeading;
  /** Over the list: readers of the screen and the keyboard have it in the list. */
  isPinned?: boolean;
  /** Absent for whoever may not rename it. */
  onEdit?: (category: CategoryHeading) => void;
};

/**
 * The container and the text let touches through to what lies beneath, so only the button reacts.
 * It needs both a handler and a `categoryId`, so a group without a stored category has no pencil.
 * The pinned copy leaves the tab order, or the keyboard would stop at the same button twice.
 */
export const LabServiceCategoryHeader = ({ category, isPinned, onEdit }: Props) => (
  <View
    pointerEvents="box-none"
    className="min-h-10 flex-row items-center justify-between gap-3 border-outline-200 border-b bg-background-100 px-4 py-1"
  >
    <View pointerEvents="none" className="min-w-0 flex-1">
      <Text role="heading" aria-level={3} className="font-medium text-sm text-typography-700">
        {category.categoryName}
      </Text>
    </View>
    {category.categoryId && onEdit && (
      <View className="rtl:-scale-x-100">
        <IconButton
          icon={Pencil}
          look="row"
          label="تعديل الفئة"
          tabIndex={isPinned ? -1 : 0}
          onPress={() => onEdit(category)}
          testID={`edit-category-${category.categoryId}`}
        />
      </View>
    )}
  </View>
);
