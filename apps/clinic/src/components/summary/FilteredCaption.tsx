import ListFilter from 'lucide-react-native/icons/list-filter';
import { WarningCaption } from './WarningCaption';

/** Warns that the amounts beside it are not those of the whole account. */
export const FilteredCaption = ({ testID }: { testID?: string }) => (
  <WarningCaption title="حسب التصفية" icon={ListFilter} testID={testID}>
    تعكس هذه المبالغ التصفية المفعّلة فقط، وليس الحساب كاملًا
  </WarningCaption>
);
