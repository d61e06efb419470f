/*
 * Shows the current grouping as a link-like button that opens a menu of all groupings, with the
 * current one checked. It keeps no choice of its own: a press goes to `onChange`, and the button
 * changes once the parent passes the new `value`.
 */
import ChevronDown from 'lucide-react-native/icons/chevron-down';
import { Button, ButtonIcon, ButtonText } from '#/components/Button';
import { ResponsiveMenu } from '#/components/layers/ResponsiveMenu';
import { useIsTouch } from '#/components/viewport';
import { FILE_GROUPING_LABELS, FileGrouping } from '#/library/files/storage/groupCachedFiles';

type Props = { value: FileGrouping; onChange: (grouping: FileGrouping) => void };

/** Chooses how the files on this device are grouped. */
export function GroupingChoice({ value, onChange }: Props) {
  // On touch devices the button gets a minimum height, as its small text alone would be hard to
  // hit.
  const isTouch = useIsTouch();
  // The items come from the enum, so a new grouping appears without a change here.
  return (
    <ResponsiveMenu
      label="تجميع الملفات"
      placement="bottom right"
      trigger={(props) => (
        <Button
          {...props}
          variant="link"
          size="xs"
          className={isTouch ? 'min-h-11 px-0' : 'px-0'}
          testID="storage-grouping"
        >
          <ButtonText>{FILE_GROUPING_LABELS[value]}</ButtonText>
          <ButtonIcon as={ChevronDown} />
        </Button>
      )}
    >
      {({ Item, Label }) =>
        Object.values(FileGrouping).map((grouping) => (
          <Item
            key={grouping}
            isChecked={grouping === value}
            onPress={() => onChange(grouping)}
            textValue={FILE_GROUPING_LABELS[grouping]}
            testID={`storage-grouping-${grouping}`}
          >
            <Label>{FILE_GROUPING_LABELS[grouping]}</Label>
          </Item>
        ))
      }
    </ResponsiveMenu>
  );
}
