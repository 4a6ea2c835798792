/** Whether the player plays with fingers. A laptop with a touch screen and a mouse is no touch device. */

interface TouchProbe {
  coarse: boolean; // the main pointer is a finger
  hoverNone: boolean; // it can't hover
  touchPoints: number;
  touchEvents: boolean;
  mobileOs: boolean;
}

const nothing: TouchProbe = {
  coarse: false,
  hoverNone: false,
  touchPoints: 0,
  touchEvents: false,
  mobileOs: false,
};

function probeTouch(): TouchProbe {
  if (typeof window === 'undefined') return nothing;
  const touchPoints = navigator.maxTouchPoints || 0;
  return {
    coarse: matches('(pointer: coarse)'),
    hoverNone: matches('(hover: none)'),
    touchPoints,
    touchEvents: 'ontouchstart' in window,
    mobileOs: isMobileOs(navigator, touchPoints),
  };
}

function matches(query: string): boolean {
  try {
    return matchMedia(query).matches;
  } catch {
    return false;
  }
}

function isMobileOs(nav: Navigator & { userAgentData?: { mobile?: boolean } }, touchPoints: number): boolean {
  const agent = nav.userAgent;
  return (
    nav.userAgentData?.mobile === true ||
    /Android|iPhone|iPad|iPod|Mobile|Silk|Kindle/i.test(agent) ||
    (/Macintosh/.test(agent) && touchPoints > 1) // a tablet that passes for a desktop
  );
}

export function isTouchDevice(probe: TouchProbe = probeTouch()): boolean {
  return (probe.touchPoints > 0 || probe.touchEvents) && (probe.coarse || probe.hoverNone || probe.mobileOs);
}

export function markTouchDevice(root: Element): boolean {
  const touch = isTouchDevice();
  root.classList.toggle('touch-device', touch);
  return touch;
}
