/*
 * Lets the user filter by the organization's treatment labels in a popover. The caller holds the
 * selection and receives the new ids through `onChange`.
 */
import type { ButtonSize } from '#/components/Button';
import { LabelQuickFilterPopover } from '#/components/pills/LabelQuickFilterPopover';
import { useOrganization } from '#/library/user/organizationContext';
import { TreatmentLabelsIcon } from '#/records/patients/labels/labelIcons';
import { useLabels } from '#/records/patients/labels/useLabels';

type Props = {
  selectedIds: readonly string[];
  onChange: (labelIds: string[]) => void;
  size?: ButtonSize;
  openOnHover?: boolean;
};

/**
 * The caller's props are spread first, so that the fixed texts and options after them take
 * precedence.
 */
export const TreatmentLabelsQuickFilter = (props: Props) => (
  <LabelQuickFilterPopover
    {...props}
    options={useLabels(useOrganization().organizationId, true, 'treatment')}
    label="وسوم المعالجة"
    title="تصفية حسب وسوم المعالجة"
    icon={TreatmentLabelsIcon}
    emptyTitle="لا توجد وسوم معالجة بعد"
    emptySubtitle="يمكن إضافة وسوم جديدة عند إضافة أو تعديل المعالجات"
    testIDPrefix="treatment-labels-pill"
  />
);
