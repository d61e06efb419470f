import type { ReactNode } from 'react';
import { Accordion, AccordionSection } from '#/components/Accordion';

/** What hardly anybody changes in the first minutes. */
export const AdvancedSettings = ({ testID, children }: { testID: string; children: ReactNode }) => (
  <Accordion>
    <AccordionSection
      value="advanced"
      title="إعدادات متقدّمة"
      testID={testID}
      className="overflow-hidden rounded-lg border border-outline-200"
    >
      {children}
    </AccordionSection>
  </Accordion>
);
