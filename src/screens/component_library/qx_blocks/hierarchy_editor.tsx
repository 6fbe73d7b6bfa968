import {Text, View} from 'react-native';

import {Button} from '@/components/button';
import {PressArea} from '@/components/press/press_area';
import type {QxBlock} from '@/components/qx_blocks/model';
import {useTheme} from '@/theme/provider';

import {BLOCK_TYPE_LABELS, blockSummary, DEFAULT_BLOCKS} from './block_types';
import {Choices, Section} from './controls';
import {PROPERTY_FIELDS} from './properties';
import {PropertyEditor} from './property_editor';
import {getStyles} from './styles';
import {
  addableTypesForList,
  type BlockPath,
  childListsOf,
  findBlock,
  insertBlockAt,
  type ListName,
  type Located,
  moveBlockAt,
  pathKey,
  removeBlockAt,
  updateBlockAt,
} from './tree';

type Selection = {
  /** Empty while nothing is selected. */
  selectedPath: BlockPath;
  onSelectPath: (path: BlockPath) => void;
};
type Props = Selection & {blocks: QxBlock[]; onChangeBlocks: (blocks: QxBlock[]) => void};

/** Shows a list of blocks as a tree and edits it. The list and the selection are the caller's. */
export function QxBlocksHierarchyEditor(props: Props) {
  const {blocks, selectedPath, onSelectPath, onChangeBlocks} = props;
  const styles = getStyles(useTheme());
  const selected = findBlock(blocks, selectedPath);

  function addRoot(block: QxBlock) {
    onChangeBlocks([...blocks, block]);
    onSelectPath([{list: 'root', index: blocks.length}]);
  }

  return (
    <View style={styles.panel}>
      <Text style={styles.title}>QX blocks editor</Text>
      <Section title='Add root block'>
        <AddButtons list='root' onAdd={addRoot} />
      </Section>
      <Section title='Hierarchy' isDivided>
        {blocks.length === 0 && <Text style={styles.hint}>No blocks yet. Add one above.</Text>}
        {blocks.map((block, index) => (
          <TreeNode
            key={index}
            block={block}
            path={[{list: 'root', index}]}
            selectedPath={selectedPath}
            onSelectPath={onSelectPath}
          />
        ))}
      </Section>
      {selected && <SelectedBlock key={pathKey(selectedPath)} {...props} {...selected} />}
    </View>
  );
}

function AddButtons({list, onAdd}: {list: ListName; onAdd: (block: QxBlock) => void}) {
  return (
    <Choices
      values={addableTypesForList(list)}
      labelOf={(type) => BLOCK_TYPE_LABELS[type]}
      onPress={(type) => onAdd(DEFAULT_BLOCKS[type])}
    />
  );
}

function TreeNode({block, path, ...selection}: Selection & {block: QxBlock; path: BlockPath}) {
  const styles = getStyles(useTheme());
  const isSelected = pathKey(path) === pathKey(selection.selectedPath);
  return (
    <>
      <PressArea
        role='radio'
        aria-checked={isSelected}
        onPress={() => selection.onSelectPath(path)}
        style={[styles.node, isSelected && styles.selected]}
      >
        <Text style={styles.heading}>{BLOCK_TYPE_LABELS[block.type]}</Text>
        <Text numberOfLines={1} style={styles.hint}>
          {blockSummary(block)}
        </Text>
      </PressArea>
      {childListsOf(block).map(({name, blocks}) => (
        <View key={name} style={styles.children}>
          <Text style={styles.hint}>{name}</Text>
          {blocks.map((child, index) => (
            <TreeNode key={index} block={child} path={[...path, {list: name, index}]} {...selection} />
          ))}
        </View>
      ))}
    </>
  );
}

function SelectedBlock({blocks, selectedPath: path, onSelectPath, onChangeBlocks, ...found}: Props & Located) {
  const {block, siblings, list, index} = found;
  const theme = useTheme();
  const childList = childListsOf(block).at(-1)?.name;
  const fields = PROPERTY_FIELDS[block.type];
  const looks = {theme, size: 's', emphasis: 'secondary'} as const;

  function moveTo(target: number) {
    onChangeBlocks(moveBlockAt(blocks, path, target));
    onSelectPath([...path.slice(0, -1), {list, index: target}]);
  }

  function remove() {
    onChangeBlocks(removeBlockAt(blocks, path));
    onSelectPath([]);
  }

  return (
    <>
      <Section title={`Selected: ${BLOCK_TYPE_LABELS[block.type]}`} isDivided>
        <AddButtons list={list} onAdd={(added) => onChangeBlocks(insertBlockAt(blocks, path, added, 'sibling'))} />
      </Section>
      {childList && (
        <Section title='Add child block'>
          <AddButtons list={childList} onAdd={(added) => onChangeBlocks(insertBlockAt(blocks, path, added, 'child'))} />
        </Section>
      )}
      <View style={getStyles(theme).row}>
        <Button {...looks} text='Move up' disabled={index === 0} onPress={() => moveTo(index - 1)} />
        <Button
          {...looks}
          text='Move down'
          disabled={index === siblings.length - 1}
          onPress={() => moveTo(index + 1)}
        />
        <Button {...looks} text='Remove block' isDestructive onPress={remove} />
      </View>
      {fields.length > 0 && (
        <Section title='Properties'>
          {fields.map((field) => (
            <PropertyEditor
              key={field.key}
              block={block}
              field={field}
              onChange={(changed) => onChangeBlocks(updateBlockAt(blocks, path, changed))}
            />
          ))}
        </Section>
      )}
    </>
  );
}
