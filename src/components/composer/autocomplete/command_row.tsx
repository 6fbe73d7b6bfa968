import {Text, View} from 'react-native';

import {CachedImage, SvgImage} from '@/components/pictures/cached_image';
import {useFailedUris} from '@/components/pictures/use_attempts';
import {VimbraIcon} from '@/components/vimbra_icon';
import {COMMAND_SUGGESTION_ERROR} from '@/constants/app';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import type {CommandSuggestion} from '@/types/integration';
import {imageCacheId} from '@/utils/image_cache_id';

export function SlashSuggestionItem({suggestion}: {suggestion: CommandSuggestion}) {
  const styles = getStyles(useTheme());
  const {Complete, Suggestion, Hint, Description, IconData} = suggestion;
  const name = Complete.includes(' ') ? Suggestion : Suggestion.replace(/^\//, '');
  const testID = `autocomplete.slash_suggestion_item.${Suggestion}`;
  return (
    <View style={styles.row} testID={testID}>
      <View style={styles.tile}>
        <CommandIcon key={IconData} icon={IconData} />
      </View>
      <View style={styles.texts}>
        <Text numberOfLines={1} style={styles.name} testID={`${testID}.name`}>
          {[name, Hint].filter(Boolean).join(' ')}
        </Text>
        {Boolean(Description) && (
          <Text numberOfLines={1} style={styles.description} testID={`${testID}.description`}>
            {Description}
          </Text>
        )}
      </View>
    </View>
  );
}

function CommandIcon({icon = ''}: {icon?: string}) {
  const {centerChannelColor} = useTheme();
  const {hasFailed, noteFailure} = useFailedUris();
  const onError = () => noteFailure(icon);

  if (icon === COMMAND_SUGGESTION_ERROR) {
    return <VimbraIcon name='alert-circle-outline' size={24} color={centerChannelColor} />;
  }
  if (hasFailed(icon) || !/^(http|data:)/.test(icon)) {
    return <VimbraIcon name='slash-forward' size={18} color={centerChannelColor} />;
  }
  if (icon.startsWith('data:image/svg+xml')) {
    return <SvgImage uri={icon} width={32} height={32} onError={onError} />;
  }
  return (
    <CachedImage
      id={imageCacheId.slashCommand(icon)}
      source={{uri: icon}}
      style={{width: 16, height: 16}}
      onError={onError}
    />
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  row: {flexDirection: 'row', alignItems: 'center', gap: 12},
  tile: {
    width: 36,
    height: 36,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 4,
    backgroundColor: changeOpacity(theme.centerChannelColor, 0.08),
  },
  texts: {flex: 1},
  name: {...typography('Body', 200), color: theme.centerChannelColor},
  description: {...typography('Body', 75), color: changeOpacity(theme.centerChannelColor, 0.8)},
}));
