/*
 * Fills the `Popups` contract on the web by passing the props on to components that come with the
 * layers. Each draws nothing until those are there.
 */
import type { Popups } from './popups.types';
import { loadedLayers, useLayers } from './useLayers';

export const popups: Popups | undefined = {
  Menu: (props) => {
    const layers = useLayers(props);
    return layers && <layers.radixPopups.Menu {...props} />;
  },
  MenuItem: (props) => {
    // Reads what is loaded already, without `useLayers`, which the menu around the item calls.
    const layers = loadedLayers();
    return layers && <layers.radixPopups.MenuItem {...props} />;
  },
  MenuSeparator: () => {
    const layers = loadedLayers();
    return layers && <layers.radixPopups.MenuSeparator />;
  },
  Panel: (props) => {
    const layers = useLayers(props);
    return layers && <layers.radixPopups.Panel {...props} />;
  },
  Bubble: (props) => {
    const layers = useLayers({ ...props, isBubble: true });
    return layers && <layers.radixPopups.Bubble {...props} />;
  },
};
