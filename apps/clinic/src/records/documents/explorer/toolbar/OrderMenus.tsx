/*
 * Provides the toolbar's two menus for sorting and grouping. Both are thin wrappers that give a
 * shared generic menu their fixed texts, icon and labels. The shared one picks the long or short
 * label and the padding by the density it reads from context.
 */
import ArrowUpDown from 'lucide-react-native/icons/arrow-up-down';
import Layers from 'lucide-react-native/icons/layers';
import type { ComponentProps } from 'react';
import type { ButtonSize } from '#/components/Button';
import { ChoiceMenu } from '#/components/lists/ChoiceMenu';
import type { GroupBy } from '../order/buildRows';
import { GROUP_LABELS, GROUP_LABELS_SHORT, SORT_LABELS, SORT_LABELS_SHORT } from '../order/orderLabels';
import { SORT_KEYS, type SortKey } from '../order/sortDocuments';
import { labelFor, toolbarPaddingClass, useToolbarDensity } from './toolbarDensity';

type MenuProps<Key extends string> = {
  value: Key;
  onChange: (key: Key) => void;
  size?: ButtonSize;
  isDisabled?: boolean;
  /** Leaves the arrow's space to the toolbar's other controls. */
  isArrowHidden?: boolean;
};

/**
 * `Key` ties the parts together: a key that is added to the union needs a long and a short label
 * before this compiles.
 */
type OrderMenuProps<Key extends string> = MenuProps<Key> &
  Pick<ComponentProps<typeof ChoiceMenu>, 'label' | 'icon' | 'testID'> & {
    options: readonly Key[];
    labels: Readonly<Record<Key, string>>;
    shortLabels: Readonly<Record<Key, string>>;
  };

/**
 * The button may show the short label, but the entries in the opened menu have the full ones. What
 * isn't named here, such as `isDisabled` and `isArrowHidden`, goes on to `ChoiceMenu` unchanged.
 */
function OrderMenu<Key extends string>({
  value,
  onChange,
  size = 'sm',
  options,
  labels,
  shortLabels,
  ...menu
}: OrderMenuProps<Key>) {
  // Outside a `ToolbarDensityProvider` this is 'full', the context's default.
  const density = useToolbarDensity();
  return (
    <ChoiceMenu
      {...menu}
      variant="outline"
      size={size}
      className={toolbarPaddingClass(density)}
      current={labelFor(density, { full: labels[value], short: shortLabels[value] })}
      entries={options.map((key) => ({ key, label: labels[key] }))}
      chosen={value}
      onChoose={onChange}
    />
  );
}

export const SortMenu = (props: MenuProps<SortKey>) => (
  <OrderMenu
    {...props}
    label="ترتيب الوثائق"
    icon={ArrowUpDown}
    options={SORT_KEYS}
    labels={SORT_LABELS}
    shortLabels={SORT_LABELS_SHORT}
    testID="documents-sort"
  />
);

/**
 * Unlike the sort keys, the options come from the caller, since grouping by treatment isn't
 * offered everywhere.
 */
export const GroupMenu = (props: MenuProps<GroupBy> & { options: readonly GroupBy[] }) => (
  <OrderMenu
    {...props}
    label="تجميع الوثائق"
    icon={Layers}
    labels={GROUP_LABELS}
    shortLabels={GROUP_LABELS_SHORT}
    testID="documents-group"
  />
);
