import type { DirectoryClinic } from '@quorvelane/superadmin-db/answers';
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { RowGroup } from '#/components/RowGroup';
import { useShortDate } from '#/library/locale/useShortDate';
import { usePlatformCan } from '#/library/permissions/platformPermissionChecker';
import { Field as Fact, TextValue as FieldText } from '../users/UserFacts';

const Field = ({ label, children }: { label: string; children: ReactNode }) => <Fact label={label} value={children} />;

type Props = { clinic: DirectoryClinic; createdAt: Date };

/** A clinic's name, owner and date of creation, and who opened it. */
export function ClinicFacts({ clinic: { name, owner, onboardedBy }, createdAt }: Props) {
  const shortDate = useShortDate();
  const seesAll = usePlatformCan()({ on: 'organizations', action: 'read_all' });
  return (
    <View className="px-4 pb-4">
      <RowGroup title="بيانات العيادة">
        <Field label="الاسم">
          <FieldText value={name} />
        </Field>
        <Field label="المالك">
          <FieldText value={owner?.name} />
        </Field>
        {seesAll && (
          <Field label="أنشأها">
            <FieldText value={onboardedBy?.name} />
          </Field>
        )}
        <Field label="تاريخ الإنشاء">
          <FieldText value={shortDate(createdAt)} />
        </Field>
      </RowGroup>
    </View>
  );
}
