import ListFilter from 'lucide-react-native/icons/list-filter';
import { View } from 'react-native';
import { Icon } from '../Icon';
import { ResponsiveTooltip, ResponsiveTooltipText, ResponsiveTooltipTriggerText } from '../layers/ResponsiveTooltip';

const TITLE = 'حسب التصفية';

/** Warns that the amounts beside it are not those of the whole account. */
export const FilteredCaption = ({ testID }: { testID?: string }) => (
  <ResponsiveTooltip
    title={TITLE}
    trigger={(props) => (
      <View testID={testID} className="flex-row items-center gap-1" {...props}>
        <Icon as={ListFilter} className="size-3.5 text-warning-700" />
        <ResponsiveTooltipTriggerText className="text-warning-700 text-xs">{TITLE}</ResponsiveTooltipTriggerText>
      </View>
    )}
  >
    <ResponsiveTooltipText>تعكس هذه المبالغ التصفية المفعّلة فقط، وليس الحساب كاملًا</ResponsiveTooltipText>
  </ResponsiveTooltip>
);
