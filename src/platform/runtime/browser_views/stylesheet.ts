import toolkit from 'react-native-web/dist/exports/StyleSheet/index.js';

type Drawn = [className: string, style?: object];
/** One step through a list of styles: what was drawn with the styles up to here, and the step for each next style. */
type Step = {drawn?: Drawn; next: WeakMap<object, Step>};

/** The names under which styles were given, until they are first drawn. */
const names = new WeakMap<object, string | undefined>();
const start: Step = {next: new WeakMap()};

/**
 * The toolkit makes the page's rules for all styles that a module names, and a start draws with less than half of them.
 * Here they are made for each style when it is first drawn, and styles that were drawn together are not joined again.
 */
export default function StyleSheet(styles: unknown, options?: {writingDirection?: string}): Drawn {
  const step = options?.writingDirection === 'rtl' ? undefined : follow(start, styles);
  if (step?.drawn) {
    return step.drawn;
  }
  makeRules(styles);
  const drawn = toolkit(styles, options);
  if (step) {
    step.drawn = drawn;
  }
  return drawn;
}

Object.assign(StyleSheet, toolkit, {create});

function create(styles: Record<string, object>) {
  Object.entries(styles).forEach(([name, style]) => names.set(style, name));
  return styles;
}

/** Undefined for a style that was made for one drawing only: remembering it would be of no use. */
function follow(step: Step | undefined, style: unknown): Step | undefined {
  if (!step || !style) {
    return step;
  }
  if (Array.isArray(style)) {
    return style.reduce<Step | undefined>(follow, step);
  }
  let next = step.next.get(Object(style));
  if (!next && names.has(Object(style))) {
    next = {next: new WeakMap()};
    step.next.set(Object(style), next);
  }
  return next;
}

function makeRules(style: unknown) {
  if (Array.isArray(style)) {
    style.forEach(makeRules);
    return;
  }
  const name = names.get(Object(style));
  if (name !== undefined) {
    names.set(Object(style), undefined);
    // Colours come from servers and other people, and the toolkit writes some into the page's rules as they are.
    // Without a rule the style belongs to its element alone, where the browser drops what is no value.
    if (!leavesItsRule(style)) {
      toolkit.create({[name]: Object(style)});
    }
  }
}

function leavesItsRule(value: unknown): boolean {
  return typeof value === 'string' ? /[;{}]/.test(value) : Object.values(Object(value)).some(leavesItsRule);
}
