import {cleanForm, readEmbeddedBindings, validateBindings} from './cleaning';

const submit = {path: '/run'};
const entry = (label: unknown, more = {}) => ({app_id: 'app', label, location: 'x', submit, ...more});

const labelsAt = (location: string, bindings: unknown[]) =>
  validateBindings([null, {location, label: 5, bindings}]).flatMap((top) => top.bindings?.map(({label}) => label));

test.each<[location: string, bindings: unknown[], labels: string[]]>([
  ['/command', [entry('a'), entry('a'), entry('b c'), entry(' ')], ['a']],
  ['/post_menu', [entry('a b'), entry('a b'), entry('')], ['a b', 'a b', 'x']],
  ['/in_post', [entry('a')], []],
  ['/command', [null, 5, 'text', [], {}, entry(5, {location: 7}), entry('a', {icon: 5})], ['a']],
  ['/command', [entry('a', {form: {submit}}), entry('b', {submit: null}), entry('c', {submit: 'text'})], []],
  [
    '/command',
    [entry('a', {submit: null, bindings: [entry('b'), {}]}), entry('c', {submit: null, bindings: [{}]})],
    ['a'],
  ],
  ['/command', [entry('a', {submit: null, form: {source: submit}}), entry('b', {submit: null, form: {}})], ['a']],
])('at %s, of %j %j stay', (location, bindings, labels) => {
  expect(labelsAt(location, bindings)).toEqual(labels);
});

test('each location names the way to it, and what was given stays as it was', () => {
  const given = [{location: '/command', bindings: [entry('a', {submit: null, bindings: [entry('b', {app_id: ''})]})]}];
  const before = structuredClone(given);
  const [top] = validateBindings(given);
  expect(top.bindings?.[0].bindings?.[0]).toMatchObject({app_id: 'app', location: '/command/x/x'});
  expect(given).toEqual(before);
});

test('a form keeps the fields that can be filled', () => {
  const field = (name: string, more = {}) => ({name, type: 'text', ...more});
  const options = [{label: 'A'}, {value: 'A'}, {label: 5}, null, {}, {label: 'B', value: 'b'}];
  const form = cleanForm({
    title: 5,
    submit,
    fields: [
      field('a', {value: 5}),
      field('filled', {value: 'in'}),
      field('a'),
      field('a', {label: 'again'}),
      field('b c'),
      field('d', {label: 'e f'}),
      null,
      field('g', {type: 'static_select', options}),
      field('h', {type: 'static_select', options: [{}]}),
      field('i', {type: 'dynamic_select'}),
    ],
  });
  expect(form).toEqual({
    submit,
    fields: [
      field('a'),
      field('filled', {value: 'in'}),
      field('g', {
        type: 'static_select',
        options: [
          {label: 'A', value: 'A'},
          {label: 'B', value: 'b'},
        ],
      }),
    ],
  });
});

test('a post shows as many buttons as it may cost to draw, and nothing of what is no list of them', () => {
  const box = (bindings: unknown) => ({location: '/post_menu', app_id: 'app', label: 'Box', bindings});
  const many = Array.from({length: 500}, (_, index) => entry(`${index}`, {location: `${index}`}));
  expect(readEmbeddedBindings([box([entry('a'), entry('a')]), box([])])).toMatchObject([
    {label: 'Box', bindings: [{label: 'a', location: '/post_menu//post_menu/x'}]},
  ]);
  expect(readEmbeddedBindings([box(many), box(many)]).map(({bindings}) => bindings?.length)).toEqual([200]);

  let deep: unknown = [];
  for (let level = 0; level < 50_000; level++) {
    deep = [box(deep)];
  }
  for (const given of [deep, [null], [box([entry('a')]), 5], 'text', {location: '/post_menu'}, undefined]) {
    expect(readEmbeddedBindings(given)).toEqual([]);
  }
});
