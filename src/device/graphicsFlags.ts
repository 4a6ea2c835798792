/** What the arena found out on this page and the settings screen explains. The arena writes, the screen reads. */
export const graphicsFlags = {
  roomRememberedSlow: false, // the detailed room was left out, because it ran slowly here before
  roomRevertedThisSession: false, // the detailed room was tried on this page and taken back
  autoScaleLowered: false, // the automatic resolution draws below full scale
};
