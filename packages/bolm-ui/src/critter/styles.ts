/*
 * Poses are static rules, so a motionless mascot still shows its state; only `data-move` adds animations.
 *
 * The body's animations run on the outer `svg`, which the compositor moves without repainting. Each frame still costs
 * some work, so only talking and listening mascots move continuously. Working ones move in bouts, and calm ones take
 * a few breaths. Then they stand still, apart from the gestures of `life.ts`. Small mascots show a gesture as a brief
 * change of picture, which takes two frames instead of twenty and looks the same.
 */
export const SUCCESS_MOTION_MS = 1400;

/**
 * Typing, waving and flicking animate `translate` or `rotate`, which add to the pose's `transform`
 * instead of replacing it: a working left arm keeps its offset of -12px and 3px while it types.
 * The `lite` rule is less specific than the pose rules, so it needs `!important` to turn two bobs
 * of .9s into one run of 1.8s in eight steps. `--x` and `--y` give the direction of the gaze: an
 * `--x` of .9 moves the face by 2.88px, the pupils by 1.62px and the ears by -1.26px. `data-away`
 * pauses animations where they are, so they resume from there.
 */
export const critterStyles = `
:host{--zavi-critter-mark:#8a8178;display:inline-block;vertical-align:middle;line-height:0;contain:layout style}
:host([hidden]){display:none}
svg{display:block;overflow:visible;transform-origin:50% 93%}
.shadow{fill:var(--zavi-critter-shadow,rgb(40 20 10/.13))}
.figure,.lean,.face{transform-origin:50px 93px}
.ear{transform-origin:32px 42px}
.tail{transform-origin:76px 87px}
.arm.l{transform-origin:34px 78px}.arm.r{transform-origin:66px 78px}
.face{transform:translate(calc(var(--x,0)*3.2px),calc(var(--y,0)*2.6px))}
.pupil{transform:translate(calc(var(--x,0)*1.8px),calc(var(--y,0)*1.6px))}
.ears{transform:translate(calc(var(--x,0)*-1.4px),calc(var(--y,0)*-.8px))}
.shut,.glad,.sad,.speak,.brows,.laptop,.dots,.zs,.drop,.stars,.waves{display:none}

[data-pose=sleep] .open,[data-pose=success] .open{display:none}
[data-pose=sleep] .shut,[data-pose=sleep] .zs{display:inline}
[data-pose=sleep] .figure{transform:scale(1.05,.9)}
[data-pose=sleep] .ear{transform:rotate(-14deg)}
[data-pose=sleep] .face{transform:translateY(3px)}
[data-pose=think]{--x:.9;--y:-1}
[data-pose=think] .lean{transform:rotate(4deg)}
[data-pose=think] .arm.r{transform:translate(-4px,-7px)}
[data-pose=think] .dots{display:inline}
[data-pose=work]{--y:1.1}
[data-pose=work] .laptop{display:inline}
[data-pose=work] .arm.l{transform:translate(-12px,3px)}
[data-pose=work] .arm.r{transform:translate(12px,3px)}
[data-pose=listen] .lean{transform:rotate(-6deg)}
[data-pose=listen] .ear{transform:rotate(5deg) scale(1.06)}
[data-pose=listen] .open{transform:scale(1.08)}
[data-pose=listen] .waves{display:inline}
[data-pose=talk] .calm{display:none}
[data-pose=talk] .speak{display:inline}
.speak{transform-origin:50px 67px}
[data-pose=success] :is(.glad,.stars,.speak){display:inline}
[data-pose=success] .calm{display:none}
[data-pose=success] .arm.l{transform:translate(-23px,-24px)}
[data-pose=success] .arm.r{transform:translate(23px,-24px)}
[data-pose=fail] :is(.brows,.sad,.drop){display:inline}
[data-pose=fail] .calm{display:none}
[data-pose=fail] .ear{transform:rotate(-24deg)}
[data-pose=fail] .figure{transform:scale(1.03,.95)}
[data-pose=wait] .arm.r{transform:translate(26px,-22px)}
[data-pose=wait] .lean{transform:rotate(3deg)}

[data-move] :is(.figure,.lean,.face,.ear,.ears,.pupil,.arm){transition:transform .22s cubic-bezier(.3,1.4,.5,1)}
[data-move=full][data-large][data-pose=sleep]{animation:breathe 4.2s ease-in-out 3}
[data-move=full][data-large][data-pose=idle]{animation:breathe 3.6s ease-in-out 3}
[data-move][data-pose=work]{animation:bob .9s ease-in-out 2 forwards}
[data-move][data-pose=think]{animation:sway 2.4s ease-in-out forwards}
[data-move=lite]{animation-duration:1.8s!important;animation-iteration-count:1!important;animation-timing-function:steps(8)!important}
[data-move=full][data-pose=listen]{animation:breathe 1.8s ease-in-out infinite}
[data-move=full][data-pose=talk]{animation:bob .7s ease-in-out infinite}
[data-move=full][data-pose=talk] .speak{animation:speak .42s ease-in-out infinite alternate}
[data-move=full][data-large][data-pose=work] .arm.l{animation:type .3s ease-in-out 6 alternate forwards}
[data-move=full][data-large][data-pose=work] .arm.r{animation:type .3s ease-in-out 6 alternate-reverse forwards}
[data-move=full][data-large][data-pose=think] .dots circle{animation:dot 1.5s ease-in-out forwards}
[data-move=full][data-large][data-pose=think] .dots circle:nth-child(2){animation-delay:.2s}
[data-move=full][data-large][data-pose=think] .dots circle:nth-child(3){animation-delay:.4s}
[data-move=full][data-large][data-pose=sleep] .z{animation:drift 3.4s ease-in-out 3}
[data-move=full][data-large][data-pose=sleep] .z+.z{animation-delay:1.1s}
[data-move=full][data-pose=wake]{animation:wake 1.2s ease-out}
[data-move=full][data-pose=success]{animation:jump ${SUCCESS_MOTION_MS}ms ease-out}
[data-move=full][data-pose=success] .stars{animation:burst ${SUCCESS_MOTION_MS}ms ease-out both}
[data-move=full][data-pose=fail]{animation:shake .5s ease-in-out}
[data-move=full][data-pose=mention],[data-move=full][data-hop]{animation:hop .55s ease-out}
[data-move=full][data-pose=wait] .arm.r{animation:wave 2.6s ease-in-out 3}
[data-large][data-blink] .open{animation:blink .17s ease-in-out}
[data-large][data-flick] :is(.ear.r,.tail){animation:flick .38s ease-in-out}
:not([data-large])[data-blink] .open{display:none}
:not([data-large])[data-blink] .shut{display:inline}
:not([data-large])[data-flick] .ear.r{rotate:-13deg}
[data-away],[data-away] *{animation-play-state:paused!important}

@keyframes breathe{50%{transform:scale(1.015,.975)}}
@keyframes bob{50%{transform:translateY(-3.5%)}}
@keyframes sway{25%{transform:rotate(2.2deg)}75%{transform:rotate(-2.2deg)}}
@keyframes speak{from{transform:scale(.9,.35)}}
@keyframes type{from{translate:0 -2.5px}to{translate:0 1.5px}}
@keyframes dot{50%{opacity:.25}}
@keyframes drift{0%{opacity:0;translate:-3px 5px}40%{opacity:1}100%{opacity:0;translate:4px -6px}}
@keyframes wake{0%{transform:scale(1.06,.88)}35%{transform:scale(.92,1.12)}60%{transform:scale(1.03,.97)}}
@keyframes jump{0%{transform:scale(1.06,.88)}16%{transform:translateY(-17%) scale(.95,1.06)}32%{transform:scale(1.08,.88)}46%{transform:translateY(-10%) scale(.97,1.04)}62%{transform:scale(1.05,.94)}76%{transform:none}}
@keyframes burst{0%{opacity:0;scale:.6;transform-origin:50px 40px}25%{opacity:1;scale:1.04;transform-origin:50px 40px}100%{opacity:1;scale:1;transform-origin:50px 40px}}
@keyframes shake{20%,60%{transform:translateX(-4%)}40%,80%{transform:translateX(4%)}}
@keyframes hop{30%{transform:translateY(-12%) scale(.96,1.05)}65%{transform:scale(1.05,.93)}}
@keyframes wave{12%,36%{rotate:-14deg}24%,48%{rotate:12deg}60%{rotate:0deg}}
@keyframes blink{50%{transform:scaleY(.08)}}
@keyframes flick{35%{rotate:-13deg}70%{rotate:6deg}}
`;
