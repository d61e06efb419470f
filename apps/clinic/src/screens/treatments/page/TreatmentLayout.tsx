import { PageAddress } from '#/library/lists/urlState/address';
import { TreatmentContent, type TreatmentPageProps } from './TreatmentContent';

/** A treatment's page with an address of its own. */
export const TreatmentLayout = (props: Omit<TreatmentPageProps, 'onBackToPatient'>) => (
  <PageAddress basePath={props.basePath}>
    <TreatmentContent {...props} />
  </PageAddress>
);
