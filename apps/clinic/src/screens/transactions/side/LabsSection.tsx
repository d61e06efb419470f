/*
 * Lists the clinic's labs from a live query, each as a link to its account. The path given to
 * `AccountLink` ends with the lab's id, and the link itself adds the tab and marks the open
 * account.
 */
import FlaskConical from 'lucide-react-native/icons/flask-conical';
import { Icon } from '#/components/Icon';
import { ShortList } from '#/components/lists/ShortList';
import { SectionHeader } from '#/components/SectionHeader';
import { useLiveSuspenseQuery } from '#/library/data/liveQueries';
import { useOrganization } from '#/library/user/organizationContext';
import { AccountLink } from './AccountLink';
import { createBuildTransactionsLabsListQuery } from './createBuildTransactionsLabsListQuery';

/** Links to the accounts of the clinic's labs. */
export function LabsSection() {
  const { organizationId } = useOrganization();
  // Suspends while loading, so an empty array below means that there are no labs.
  const { data: labs } = useLiveSuspenseQuery(
    createBuildTransactionsLabsListQuery(organizationId),
    'transactions:labs',
  );
  // Leaves out the header too, which would otherwise stand above nothing.
  if (labs.length === 0) return null;
  return (
    <>
      <SectionHeader title="المخابر" />
      <ShortList>
        {labs.map(({ id, name }) => (
          <AccountLink
            key={id}
            path={`/transactions/labs/${id}`}
            main={name || '(بدون اسم)'}
            media={<Icon as={FlaskConical} className="size-5 text-typography-600" />}
            testID={`lab-account-${id}`}
          />
        ))}
      </ShortList>
    </>
  );
}
