import {dirname, relative, resolve} from 'node:path';

/** The layers from top to bottom, as in the README. Files outside them, such as `start_up.ts`, connect the layers. */
const LAYERS = [
  /^routes\//,
  /^(screens|share_extension|plugins\/\w+\/screens)\//,
  /^(components|plugins)\//,
  /^(actions|managers)\//,
  /^client\//,
  /^database\//,
  /^(theme|utils|constants|types|platform|assets)\//,
];

/** A screen with its parts. The screens of one plugin may share theirs. */
const SCREEN = /^(screens\/[^/]+|plugins\/\w+\/screens|share_extension)\//;

const EXCEPTIONS = [
  // On a tablet the home shows other pages beside its list.
  {from: /^screens\/home\/tablet_pane/, to: SCREEN},
  // Actions and managers call the plugins, but never their screens.
  {from: /^(actions|managers)\//, to: /^plugins\/\w+\/(?!screens\/)/},
  // Helpers are given stored records, and need only their types.
  {from: /^(utils|constants)\//, to: /^database\//, onlyTypes: true},
];

const importsPointDown = {
  create(context) {
    const source = resolve(context.cwd, 'src');
    const importer = relative(source, context.filename);

    function check(node) {
      const name = node.source?.value;
      if (typeof name !== 'string' || !/^(@\/|\.)/.test(name)) {
        return;
      }
      const path = name.startsWith('@/') ? resolve(source, name.slice(2)) : resolve(dirname(context.filename), name);
      const imported = `${relative(source, path)}/`;
      const isType = node.importKind === 'type' || node.exportKind === 'type';
      const isException = EXCEPTIONS.some(
        ({from, to, onlyTypes}) => from.test(importer) && to.test(imported) && (isType || !onlyTypes),
      );
      if (isException) {
        return;
      }
      if (isAbove(imported, importer)) {
        context.report({
          node,
          message: 'Imports point down: move what is needed here further down, or declare a slot.',
        });
      } else if (isOtherScreen(imported, importer)) {
        context.report({node, message: 'What several screens draw is a component.'});
      }
    }
    return {
      ImportDeclaration: check,
      ImportExpression: check,
      ExportAllDeclaration: check,
      ExportNamedDeclaration: check,
    };
  },
};

function isAbove(path, other) {
  const [layer, otherLayer] = [path, other].map((one) => LAYERS.findIndex((names) => names.test(one)));
  return layer !== -1 && layer < otherLayer;
}

function isOtherScreen(path, other) {
  const [screen, otherScreen] = [path, other].map((one) => SCREEN.exec(one)?.[0]);
  return screen !== undefined && otherScreen !== undefined && screen !== otherScreen;
}

export default {meta: {name: 'layers'}, rules: {'imports-point-down': importsPointDown}};
