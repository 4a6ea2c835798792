/**
 * The table, the net, the ball, the racket and the strokes in numbers, in real time: a match scales them by its time
 * scale. Metres, seconds, kilograms, radians. Every value enters the fingerprint that two players compare before an
 * online match, so a change here parts old builds from new ones.
 */
export const physicsValues = {
  tickRate: 120,
  gravity: 9.81,
  table: {
    length: 2.74, // along z
    width: 1.525, // along x
    height: 0.76, // of the top above the floor
    restitution: 0.9,
    friction: 0.32, // of the top, the edges and the sides
    sideKick: 0.0015, // sideways turn of a bounce per rad/s of spin about y
    thickness: 0.03,
    edgeRadius: 0.0015,
    sideRestitution: 0.5,
  },
  net: {
    height: 0.1525, // above the table top
    overhang: 0.1525, // beyond each side line; the posts stand at its ends
    restitution: 0.15, // of the mesh
    tapeDepth: 0.015, // the top band that counts as the cord
    // A ball on the cord rolls over or drops back. Heights are in ball radii above the tape.
    cordKeep: 0.5, // share of speed kept when it rolls over
    cordBalance: 0.25, // height of the centre at which it balances
    cordBack: 0.3, // share of speed with which it drops back
    cordSpinClimb: 0.0015, // height won per rad/s of topspin
    cordLift: 0.25, // upward speed that every touch gives
    cordPop: 0.12, // more of it, per m/s of forward speed, on a centred touch
    cordSideKeep: 0.7,
    postRadius: 0.009,
    postTop: 0.014, // above the net's top
    postRestitution: 0.45,
    postFriction: 0.2,
  },
  ball: {
    radius: 0.02,
    mass: 0.0027,
    airDensity: 1.2,
    dragCoefficient: 0.45,
    liftCoefficient: 1.5,
    maxLiftCoefficient: 0.5, // cap of the vertical lift
    maxSideLiftCoefficient: 2, // cap of the horizontal lift
    sideLiftGain: 1.4,
    spinDecay: 2.5, // time constant
    maxSpin: 600, // after any contact
    floorRestitution: 0.7,
  },
  racket: {
    hitRadius: 0.16, // largest offset from the blade centre that still hits
    restitution: 0.82,
    grip: 0.6,
    brushSpin: 1.6, // spin per m/s of brush, divided by the ball radius
    spinRetain: 0.35, // share of the incoming spin kept
    brushDeadzone: 1.2, // brush along the face that makes no spin
    sideBrushDeadzone: 1.5, // brush across the face that makes no spin
    corkSpin: 55, // corkscrew spin per unit of curl
    maxCorkscrew: 260,
    // A float: a chop that stops just before the contact and sends a ball without spin.
    floatWindow: 0.15, // how long a chop is remembered
    floatMinChop: 2.5, // least speed of that chop
    floatStop: 0.3, // share of it left at the contact, at most
    floatSpinKeep: 0.08,
    // A hit is clean up to the sweet radius; from there to the hit radius the rim spoils it more and more.
    sweetRadius: 0.09,
    rimPenalty: 1,
    rimPace: 0.3,
    rimSpin: 0.5,
    rimWobble: 0.07,
    spinKick: 1, // how strongly the incoming spin kicks the return
    swingScale: 1, // factor on racket speeds: the time scale of the config
  },
  assist: {
    strength: 0.7, // 0 is off
    forgiveWide: 0.5,
    forgiveLong: 2.4,
    forgiveShort: 0.7,
    minForwardSpeed: 0.6, // slower hits are left alone
    minShotSpeed: 4,
    maxShotSpeed: 9.5,
    netClearance: 0.04,
    edgeMargin: 0.08,
    // How the incoming spin deflects a return that doesn't answer it.
    spinResponse: 0, // 0 to 1, set by the kind of match
    popGain: 3, // upward
    diveGain: 6, // downward
    sideGain: 1.5,
    spinDeadzone: 72,
    topspinDeadzone: 180,
    maxSpinTurn: 0.4,
    spinFaultShift: 0.1, // least shift of the landing that is blamed on the spin
    answerPace: 0.1, // pace won by answering it
    blockSwing: 1, // forward swing below which a return against topspin is a block
    blockPace: 1, // share of the incoming speed a block keeps at least
    riseSpeed: 0.3, // upward ball speed above which it is taken on the rise
    counterPace: 0.08, // pace won by that
    smashSpeed: 10.5,
  },
  // What makes a stroke a smash, a lob, a drop, a push or a flick. Depths are from the net, heights above the table.
  shapes: {
    smashHeight: 0.42, // at least
    smashSwing: 4.5, // at least
    smashSpin: 0.35, // share of spin
    lobDepth: 2.2, // at least
    lobMinSwing: 0.5,
    lobSwing: 2.5, // at most
    lobApex: 1.1,
    lobLong: 0.2, // how deep it lands
    lobTopspin: 110,
    touchDepth: 1.1, // greatest depth of the short game
    dropMinSwing: 0.4, // also the least downward speed of a push
    dropSwing: 1.8, // at most
    pushChop: 2, // greatest downward speed of a push
    pushSpin: 80,
    dropNear: 0.3, // where a drop lands, from
    dropFar: 0.45, // to
    dropSpeed: 2.6,
    flickHeight: 0.25, // at most
    flickSwing: 3.5, // at least
    flickSpeed: 7,
    flickDepth: 0.7,
    flickTopspin: 180,
  },
  serve: {
    tossSpeed: 2.4,
    maxTossSpeed: 5,
    highTossSpin: 0.5, // what the highest toss adds to the spin limits, as a share
    highTossPace: 0.15, // and to the speed limit
    holdHeight: 0.18, // of the held ball above the table
    behindEndLine: 0.12, // where the serve box starts
    holdAbove: 0.12, // the ball above the racket
    boxDepth: 1,
    boxWide: 0.24, // beyond each side line
    reach: 0.25,
    minSpeed: 2.6,
    maxSpeed: 9,
    swipeSpeed: 2.2, // racket speed that serves
    maxTopspin: 70,
    maxBackspin: 300,
    maxSidespin: 250,
    maxCorkscrew: 200,
    // A ghost serve comes back over the net.
    ghostSpin: 170, // least backspin
    ghostDepth: 0.55, // greatest depth
  },
};
