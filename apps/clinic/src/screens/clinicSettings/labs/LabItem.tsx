/*
 * One row in the list of labs, linking to the page of that lab. It shows the name with the search
 * term passed along for highlighting, and below it the first usable phone number and the email, if
 * there are any.
 */
import { ArchivableName } from '#/components/ArchivedBadge';
import { HStackWithDividers } from '#/components/HStackWithDividers';
import { ListDetailItem } from '#/components/lists/ListDetailItem';
import { PhoneNumber } from '#/components/phone/PhoneNumber';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { parseJsonArray } from '#/library/data/dbHelpers';
import type { LabRow } from '#/records/labs/lab/createBuildLabsQuery';

/**
 * `variant` and `onActivate` are not read here; they pass through the rest props to the list item.
 */
type Props = { lab: LabRow; searchTerm: string; variant: 'odd' | 'even'; onActivate: () => void };

export function LabItem({ lab: { id, name, phone_numbers, email, archived_at }, searchTerm, ...row }: Props) {
  // Takes the first number that is not blank, so `['', '0911']` shows 0911. Without one, the
  // result is undefined and the phone is left out.
  const phone = parseJsonArray(phone_numbers).find((number) => number.trim());
  return (
    <ListDetailItem
      {...row}
      testID={`lab-${id}`}
      href={`/settings/labs/${id}`}
      push
      navigates
      wrapMainWithText={false}
      main={
        <ArchivableName
          text={name || '(بدون اسم)'}
          searchTerm={searchTerm}
          textComponent={SensitiveText}
          isArchived={archived_at !== null}
        />
      }
      sub={
        (phone || email) && (
          <HStackWithDividers dot="·">
            {phone && <PhoneNumber value={phone} className="font-num text-typography-500 text-xs" />}
            {email && <SensitiveText className="text-typography-500 text-xs">{email}</SensitiveText>}
          </HStackWithDividers>
        )
      }
    />
  );
}
