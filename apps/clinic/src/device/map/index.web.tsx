/*
 * Draws the map in a browser. The library is fetched once the component is mounted, then one map
 * is created in the container and kept until unmounting. Its listeners read the newest props
 * through a ref, so a render with other callbacks doesn't build the map again; only a changed
 * style is handed to the running map.
 */
import type { Map as WebMap } from 'maplibre-gl';
import { useEffect, useRef } from 'react';
import type { VectorMapProps } from './VectorMap';

export type { MapCenter } from './VectorMap';

/** What is needed of the library's own sheet, which every start would load. */
const LOOKS = `
.maplibregl-map { position: relative; overflow: hidden; width: 100%; height: 100%; }
.maplibregl-canvas-container { height: 100%; cursor: grab; user-select: none; }
.maplibregl-canvas-container:active { cursor: grabbing; }
.maplibregl-canvas { position: absolute; inset: 0; touch-action: none; outline: none; }
.maplibregl-canvas:focus-visible { outline: 2px solid var(--color-primary-600); outline-offset: -3px; }
.maplibregl-control-container > * { position: absolute; bottom: 0; left: 0; }
.maplibregl-control-container > :not(.maplibregl-ctrl-bottom-left) { display: none; }
.maplibregl-ctrl-attrib-button { display: none; }
.maplibregl-ctrl-attrib { padding: 4px 8px; font-size: var(--fs-xs); color: var(--color-typography-600); }
.maplibregl-ctrl-attrib { background: var(--color-background-0); }
.maplibregl-ctrl-attrib { background: color-mix(in srgb, var(--color-background-0) 75%, transparent); }
`;

const loadLibrary = async () => {
  const library = await import('maplibre-gl');
  // Each build copies the worker there. The content security policy allows none that is made from a text.
  library.setWorkerUrl(`/maplibre/worker-${library.getVersion()}.mjs`);
  return library;
};

/** A map that is moved by hand, by mouse and by the arrow keys. */
export function VectorMap({ mapStyle, testID, ...props }: VectorMapProps) {
  const container = useRef<HTMLDivElement>(null);
  const map = useRef<WebMap>(undefined);
  const latest = useRef({ ...props, mapStyle });
  // Written at every render, because the listeners are attached once and would otherwise keep
  // calling the callbacks of the first render.
  latest.current = { ...props, mapStyle };

  useEffect(() => {
    let isOver = false;
    const open = async () => {
      const { AttributionControl, Map: LibraryMap } = await loadLibrary();
      // The component may have gone while the library was loading. Its cleanup has then already
      // run, and a map created now would never be removed.
      if (isOver || !container.current) return;
      const { initialCenter, initialZoom, label } = latest.current;
      const opened = new LibraryMap({
        container: container.current,
        style: latest.current.mapStyle as never,
        center: initialCenter,
        zoom: initialZoom,
        attributionControl: false,
        dragRotate: false,
        pitchWithRotate: false,
        locale: { 'Map.Title': label },
      });
      map.current = opened;
      opened.touchZoomRotate.disableRotation();
      opened.keyboard.disableRotation();
      opened.addControl(new AttributionControl({ compact: false }), 'bottom-left');
      // An error counts as a failure only until the map has loaded; later ones leave the visible
      // map alone.
      let isLoaded = false;
      opened.on('load', () => {
        isLoaded = true;
        latest.current.onLoaded();
      });
      // Single tiles may be missing.
      opened.on('error', (event) => !isLoaded && !('tile' in event) && latest.current.onFailed());
      opened.on('moveend', () => {
        // After a drag across the date line the longitude can be 190; wrap makes it -170.
        const { lng, lat } = opened.getCenter().wrap();
        latest.current.onCenterChange([lng, lat]);
      });
    };
    // Catches a failed import as well as an error while the map is being built.
    open().catch(() => !isOver && latest.current.onFailed());
    return () => {
      isOver = true;
      map.current?.remove();
      map.current = undefined;
    };
  }, []);

  // Does nothing on the first run, when no map exists yet. A style that changes during loading is
  // taken from the ref when the map is created.
  useEffect(() => void map.current?.setStyle(mapStyle as never), [mapStyle]);

  return (
    <>
      <style>{LOOKS}</style>
      <div ref={container} data-testid={testID} />
    </>
  );
}
