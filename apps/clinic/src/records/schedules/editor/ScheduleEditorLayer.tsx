import { useState } from 'react';
import { View } from 'react-native';
import { FormLayer } from '#/components/forms/fieldKit/FormLayer';
import { useIsMobile, useViewport } from '#/components/viewport';
import { useScheduleSubjects } from '../week/useScheduleSubjects';
import { FormBody } from './FormBody';
import { FormFooter } from './FormFooter';
import { GRID_HEIGHT } from './grid/ScheduleCalendarEditor';
import { type SavedSchedules, useScheduleEditorModel } from './model/useScheduleEditorModel';

/** The editor's height on phones, as a share of the window's. */
const SHEET_HEIGHT = 0.76;

type Props = {
  isOpen: boolean;
  onClose: () => void;
  onSaved?: (change: SavedSchedules) => void;
  /** Whose hours are shown first; without it, the clinic's. */
  memberId?: string | null;
};

/** The working hours of the selected clinic and its members. Key it by the clinic, and by the member. */
export default function ScheduleEditorLayer({ onSaved, memberId = null, ...layer }: Props) {
  const subjects = useScheduleSubjects();
  const [activeMemberId, setActiveMemberId] = useState(memberId);
  const { formConfig, ...model } = useScheduleEditorModel(subjects, {
    onSaved: (change) => {
      layer.onClose();
      onSaved?.(change);
    },
  });
  const isMobile = useIsMobile();
  const { height } = useViewport();
  return (
    <FormLayer
      {...layer}
      title="جدول العمل"
      size="lg"
      className="lg:max-w-[900px]"
      useScrollView={false}
      wrapperProps={formConfig}
      footer={<FormFooter storedValues={model.storedValues} />}
      testID="schedule-editor"
    >
      {/* A fixed height, so that the layer keeps its size whatever is opened in it. */}
      <View
        style={{ height: isMobile ? height * SHEET_HEIGHT : GRID_HEIGHT }}
        className="min-h-0 shrink border-outline-200 md:border-t"
      >
        <FormBody {...model} subjects={subjects} activeMemberId={activeMemberId} onSelect={setActiveMemberId} />
      </View>
    </FormLayer>
  );
}
