import { useState } from 'react';
import { View } from 'react-native';
import { PlainImage } from '../../../../components/plain/PlainImage';
import { Spinner } from '../../../../components/Spinner';
import { SensitiveMedia } from '../../../../components/sensitive/SensitiveText';
import { useImageSource } from '../source/useImageSource';
import type { ViewerProps } from '../ViewerProps';
import { ViewerNonIdealState } from './ViewerNonIdealState';

const WHITE = 'accent-white';

/** A photo or an X-ray, which can be zoomed. Until it is there, one sees the small picture that came with it. */
export default function ImageViewer({ document, active }: ViewerProps) {
  const { status, url, placeholder, errorKind, retry } = useImageSource(document, active);
  const [failedUrl] = useState<string | null>(null);
  const hasFailed = url !== null && url === failedUrl;
  const fault = errorKind ?? (hasFailed && !placeholder ? 'damaged' : null);

  const draw = () => {
    if (fault) return <ViewerNonIdealState kind={fault} onRetry={fault === 'network' ? retry : undefined} />;
    const uri = hasFailed ? placeholder : (url ?? placeholder);
    if (uri) return <PlainImage uri={uri} resizeMode="contain" className="h-full w-full" />;
    return <Spinner size="large" colorClassName={WHITE} />;
  };

  return (
    <SensitiveMedia className="items-center justify-center">
      {draw()}
      {status === 'loading' && placeholder && (
        <View className="pointer-events-none absolute inset-x-0 bottom-6 items-center">
          <Spinner colorClassName={WHITE} />
        </View>
      )}
    </SensitiveMedia>
  );
}
