import ListFilter from 'lucide-react-native/icons/list-filter';
import { WarningCaption } from './WarningCaption';

/** Warns that the amounts beside it only include what the active filters match. */
export const FilteredCaption = ({ testID }: { testID?: string }) => (
  <WarningCaption title="حسب التصفية" icon={ListFilter} testID={testID}>
    تعكس هذه المبالغ التصفية المفعّلة فقط، وليس الحساب كاملًا
  </WarningCaption>
);
