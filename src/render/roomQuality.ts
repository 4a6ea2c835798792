/** Whether this visit may try the detailed room. */
import { clientConfig } from '#clientConfig';
import { dataSaverOn, prefersReducedData } from '#device/dataSaving';
import { loadGfxMemory } from '#device/gfxMemory';
import { type GraphicsQuality, loadSettings } from '#device/playerSettings';
import type { RoomReason } from '#view/graphicsDiagnostics';

export interface RoomQualityInputs {
  forced: GraphicsQuality | null; // in the page's address
  saveData: boolean; // the browser saves data
  reducedData: boolean; // the system asks to
  graphics: GraphicsQuality; // the setting
  picked: boolean; // the player chose it
  rememberedSlow: boolean; // the room ran slowly here not long ago
}

interface RoomQuality {
  quality: GraphicsQuality;
  reason: RoomReason;
}

const dayMs = 86_400_000;

/** A player who picked a level overrides what the device remembers, but not its wish to save data. */
export function chooseRoomQuality(inputs: Readonly<RoomQualityInputs>): RoomQuality {
  if (inputs.forced) return { quality: inputs.forced, reason: `forced-${inputs.forced}` };
  if (inputs.graphics === 'low') return { quality: 'low', reason: 'chosen-low' };
  if (inputs.saveData) return { quality: 'low', reason: 'data-saver' };
  if (inputs.reducedData) return { quality: 'low', reason: 'reduced-data' };
  if (inputs.rememberedSlow && !inputs.picked) return { quality: 'low', reason: 'remembered-slow' };
  return { quality: 'high', reason: 'default' };
}

/** A time in the future comes from a clock that was wrong: it says nothing. */
export function isRememberedSlow(slowAt: number | null, now: number, days: number): boolean {
  return slowAt !== null && now >= slowAt && now - slowAt < days * dayMs;
}

export function readRoomQualityInputs(): RoomQualityInputs {
  const forced = new URLSearchParams(location.search).get('gfx');
  const { graphics, graphicsPicked } = loadSettings();
  return {
    forced: forced === 'low' || forced === 'high' ? forced : null,
    saveData: dataSaverOn(),
    reducedData: prefersReducedData(),
    graphics,
    picked: graphicsPicked,
    rememberedSlow: isRememberedSlow(
      loadGfxMemory().slowAt,
      Date.now(),
      clientConfig.visuals.roomGuardMemoryDays,
    ),
  };
}
