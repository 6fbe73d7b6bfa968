import toolkit from 'react-native-web/dist/exports/StyleSheet/index.js';

/** By the name under which they were given. */
const undrawn = new WeakMap<object, string>();

/**
 * The toolkit makes the page's rules for all styles that a module names, and a start draws with less than half of them.
 * Here they are made for each style when it is first drawn.
 */
export default function StyleSheet(styles: unknown, options?: object): [className: string, style?: object] {
  makeRules(styles);
  return toolkit(styles, options);
}

Object.assign(StyleSheet, toolkit, {create});

function create(styles: Record<string, object>) {
  Object.entries(styles).forEach(([name, style]) => undrawn.set(style, name));
  return styles;
}

function makeRules(style: unknown) {
  if (Array.isArray(style)) {
    style.forEach(makeRules);
    return;
  }
  const name = undrawn.get(Object(style));
  if (name !== undefined) {
    undrawn.delete(Object(style));
    toolkit.create({[name]: Object(style)});
  }
}
