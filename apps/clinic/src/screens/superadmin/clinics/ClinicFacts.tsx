/*
 * Shows a clinic's basic facts as a group of labelled fields, above the rows of its page. They
 * come from the directory entry, except for the creation date, which is passed separately because
 * the page takes it from the organization row.
 */
import type { DirectoryClinic } from '@quorvelane/superadmin-db/answers';
import { View } from 'react-native';
import { RowGroup } from '#/components/RowGroup';
import { useShortDate } from '#/library/locale/useShortDate';
import { usePlatformCan } from '#/library/permissions/platformPermissionChecker';
import { Field, TextValue } from '../users/UserFacts';

type Props = { clinic: DirectoryClinic; createdAt: Date };

/** A clinic's name, owner and date of creation, and who opened it. */
export function ClinicFacts({ clinic: { name, owner, onboardedBy }, createdAt }: Props) {
  const shortDate = useShortDate();
  // Without this permission the whole field for who opened the clinic is left out. A missing
  // owner, by contrast, keeps its label.
  const seesAll = usePlatformCan()({ on: 'organizations', action: 'read_all' });
  return (
    <View className="px-4 pb-4">
      <RowGroup title="بيانات العيادة">
        <Field label="الاسم" value={<TextValue value={name} />} />
        <Field label="المالك" value={<TextValue value={owner?.name} />} />
        {seesAll && <Field label="أنشأها" value={<TextValue value={onboardedBy?.name} />} />}
        <Field label="تاريخ الإنشاء" value={<TextValue value={shortDate(createdAt)} />} />
      </RowGroup>
    </View>
  );
}
