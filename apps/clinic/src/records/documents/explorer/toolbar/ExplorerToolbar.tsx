/*
 * Renders the controls for sorting, grouping, view mode and cell size, and fits them to the space
 * at hand. The outer view reports its width, from which a density is derived; the two order menus
 * read that density from the context provided here. The chosen values come from two preference
 * hooks, and the controls write back through the setters of the same hooks. With little room, the
 * slider gives way to a few fixed sizes in the options menu, which also holds the action that
 * starts selecting.
 */
import EllipsisVertical from 'lucide-react-native/icons/ellipsis-vertical';
import Image from 'lucide-react-native/icons/image';
import LayoutGrid from 'lucide-react-native/icons/layout-grid';
import List from 'lucide-react-native/icons/list';
import SquareCheckBig from 'lucide-react-native/icons/square-check-big';
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { ButtonIcon } from '#/components/Button';
import { Icon } from '#/components/Icon';
import { IconButton } from '#/components/IconButton';
import { ResponsiveMenu } from '#/components/layers/ResponsiveMenu';
import { QuickActionPillSegmentedToggle } from '#/components/pills/QuickActionPillSegmentedToggle';
import { Slider } from '#/components/Slider';
import { useMeasured } from '#/components/useMeasured';
import { useIsTouch } from '#/components/viewport';
import { PatientTabToolbar } from '#/records/patients/PatientTabToolbar';
import { mergeClasses } from '#/utils/mergeClasses';
import { EXPLORER_DEFAULTS, MAX_CELL_PX, MIN_CELL_PX } from '../cellSizes';
import { GROUPINGS } from '../order/buildRows';
import { useExplorerLayoutPreferences, useExplorerOrderPreferences } from '../order/explorerPreferences';
import { GroupMenu, SortMenu } from './OrderMenus';
import { densityForWidth, ToolbarDensityProvider } from './toolbarDensity';

/**
 * The list icon has a direction, with its marks at one side, so it is mirrored for right-to-left
 * text. The grid icon needs no such wrapper.
 */
const listIcon = (
  <View className="rtl:-scale-x-100">
    <ButtonIcon as={List} />
  </View>
);
/**
 * `as const` keeps the values as the literals 'grid' and 'list' instead of widening them to
 * strings.
 */
const VIEW_MODES = [
  { value: 'grid', label: 'عرض شبكي', icon: <ButtonIcon as={LayoutGrid} /> },
  { value: 'list', label: 'عرض القائمة', icon: listIcon },
] as const;

/** Below this width, the menus have no arrows: only so do all controls fit into one row. */
const ARROWS_FROM_PX = 380;

/**
 * Names the slider as well as the menu section that replaces it, so both say the same.
 */
const SIZE_LABEL = 'حجم المصغّرات';
/** The cell sizes that a menu offers where there is no room for the slider. */
const SIZES = [
  { pixels: MIN_CELL_PX, label: 'صغيرة' },
  { pixels: 150, label: 'متوسطة' },
  { pixels: MAX_CELL_PX, label: 'كبيرة' },
];

/**
 * Sorts a copy, since `sort` works in place and would otherwise reorder the menu's entries. The
 * slider moves in steps of 4, so a size may lie between the entries: 154, for instance, is 4 away
 * from the middle one. On a tie the entry listed first wins, as the sort is stable. The result is
 * an element of `SIZES` itself, which lets the menu compare it by identity.
 */
const nearestSize = (pixels: number) =>
  [...SIZES].sort((a, b) => Math.abs(a.pixels - pixels) - Math.abs(b.pixels - pixels))[0];

/**
 * Keeps the order of `GROUPINGS`, and is built once, as it depends on no props.
 */
const ALL_BUT_TREATMENTS = GROUPINGS.filter((grouping) => grouping !== 'treatment');

type Props = {
  /** Whether all documents belong to one treatment, so that there is no grouping by treatment. */
  isOfTreatment: boolean;
  /** The buttons that add documents. */
  addActions?: ReactNode;
  /** Begins to select; undefined while there is nothing to select. */
  onSelect?: () => void;
};

/** The controls for the order and layout of documents, and the buttons that add some. */
export function ExplorerToolbar({ isOfTreatment, addActions, onSelect }: Props) {
  // The width is 0 until a measurement arrives. `densityForWidth` takes that as 'full', so the
  // first render has the long labels and the slider in the grid.
  const { width = 0, measured } = useMeasured('width');
  const density = densityForWidth(width);
  // The check for more than 0 keeps the arrows while nothing is measured yet. After that, 379
  // hides them and 380 shows them.
  const isArrowHidden = width > 0 && width < ARROWS_FROM_PX;
  const isTouch = useIsTouch();
  // Takes its condition from the same prop as the options of `GroupMenu` below. Change both
  // together, or the chosen grouping could be one that the menu doesn't list.
  const order = useExplorerOrderPreferences({ allowTreatmentGrouping: !isOfTreatment });
  const { viewMode, setViewMode, cellSize, setCellSize } = useExplorerLayoutPreferences(EXPLORER_DEFAULTS);
  const isGrid = viewMode === 'grid';
  // The counterpart of the slider's condition: a grid has the sizes in the menu at 'minimal' and
  // the slider at the other densities, never both. A list has neither, as the cell size matters to
  // the grid alone.
  const hasSizes = isGrid && density === 'minimal';
  // With a mouse, people select by dragging a box, or by clicks with Ctrl or Shift.
  const select = isTouch || density === 'minimal' ? onSelect : undefined;
  // The provider has to enclose the menus, which get no density as a prop. At a width of 700 the
  // labels are short and the slider is there; at 500 the sizes move into the menu; at 360 the
  // arrows go too. The options button is rendered only if its menu would have at least one entry.
  return (
    <ToolbarDensityProvider density={density}>
      <View {...measured}>
        <PatientTabToolbar>
          <SortMenu value={order.sortBy} onChange={order.setSortBy} isArrowHidden={isArrowHidden} />
          <GroupMenu
            value={order.groupBy}
            options={isOfTreatment ? ALL_BUT_TREATMENTS : GROUPINGS}
            onChange={order.setGroupBy}
            isArrowHidden={isArrowHidden}
          />
          <QuickActionPillSegmentedToggle
            accessibilityLabel="طريقة العرض"
            options={VIEW_MODES}
            value={viewMode}
            onChange={setViewMode}
            size="sm"
            testID="documents-view"
          />
          {isGrid && density !== 'minimal' && (
            <View className="flex-row items-center gap-2">
              <Icon as={Image} className="size-3.5 text-typography-500" />
              <View className="w-24">
                <Slider
                  label={SIZE_LABEL}
                  value={cellSize}
                  min={MIN_CELL_PX}
                  max={MAX_CELL_PX}
                  step={4}
                  onChange={setCellSize}
                  testID="documents-cell-size"
                />
              </View>
              <Icon as={Image} className="size-5 text-typography-500" />
            </View>
          )}
          {/* Without `addActions`, the menu's dots are aligned with the end of the other rows' text. */}
          <View className={mergeClasses('ms-auto flex-row items-center', !addActions && '-me-3')}>
            {(select || hasSizes) && (
              <ResponsiveMenu
                label="خيارات العرض"
                placement="bottom"
                trigger={(trigger) => (
                  <IconButton icon={EllipsisVertical} label="خيارات العرض" testID="documents-options" {...trigger} />
                )}
              >
                {({ Item, Icon: ItemIcon, Label, Section }) => (
                  <>
                    {select && (
                      <Item key="select" onPress={select}>
                        <ItemIcon as={SquareCheckBig} />
                        <Label>تحديد ملفات</Label>
                      </Item>
                    )}
                    {hasSizes && (
                      <Section title={SIZE_LABEL}>
                        {SIZES.map((size) => (
                          <Item
                            key={size.label}
                            isChecked={size === nearestSize(cellSize)}
                            onPress={() => setCellSize(size.pixels)}
                          >
                            <Label>{size.label}</Label>
                          </Item>
                        ))}
                      </Section>
                    )}
                  </>
                )}
              </ResponsiveMenu>
            )}
            {addActions}
          </View>
        </PatientTabToolbar>
      </View>
    </ToolbarDensityProvider>
  );
}
