import { useState } from 'react';
import { View } from 'react-native';
import { PlainImage } from '../../../../components/plain/PlainImage';
import { Spinner } from '../../../../components/Spinner';
import { SensitiveMedia } from '../../../../components/sensitive/SensitiveText';
import { useImageSource } from '../source/useImageSource';
import type { ViewerProps } from '../ViewerProps';
import { ZoomableImage } from '../ZoomableImage';
import { ViewerNonIdealState } from './ViewerNonIdealState';

/** What became of an address. */
type Drawing = { url: string; isDrawn: boolean };

/** A photo or an X-ray, which can be zoomed. Until it is drawn, one sees the small picture that came with it. */
export default function ImageViewer({ document, active, onPageDrag }: ViewerProps) {
  const { status, url, placeholder, errorKind, retry } = useImageSource(document, active);
  const [last, setLast] = useState<Drawing>();
  const drawing = last?.url === url ? last : undefined;
  const hasFailed = drawing?.isDrawn === false;
  const fault = errorKind ?? (hasFailed && !placeholder ? 'damaged' : null);
  if (fault) return <ViewerNonIdealState kind={fault} onRetry={fault === 'network' ? retry : undefined} />;

  return (
    <SensitiveMedia className="items-center justify-center">
      {placeholder && !drawing?.isDrawn && (
        <PlainImage uri={placeholder} resizeMode="contain" className="absolute h-full w-full" />
      )}
      {url && !hasFailed && (
        <ZoomableImage
          uri={url}
          active={active}
          onPageDrag={onPageDrag}
          onLoad={() => setLast({ url, isDrawn: true })}
          onError={() => {
            setLast({ url, isDrawn: false });
            // The file may have been replaced or cleared away under this address.
            retry();
          }}
        />
      )}
      {status === 'loading' && (
        <View className={placeholder ? 'pointer-events-none absolute bottom-6' : undefined}>
          <Spinner size={placeholder ? 'small' : 'large'} colorClassName="accent-white" />
        </View>
      )}
    </SensitiveMedia>
  );
}
