import type {ComponentType, ReactNode} from 'react';
import {StyleSheet, View, type ImageStyle, type StyleProp, type ViewStyle} from 'react-native';

import {driver} from './driver';

export {mayKeepPicture} from './may_keep';

export type PictureAddress = {
  uri: string;
  headers?: Record<string, string>;
  /** If not given, the address names the picture, as it always does in a browser. */
  cacheKey?: string;
  /** Names the server. */
  cachePath?: string;
};

/** A number is one of the app's own pictures. */
export type PictureSource = number | PictureAddress;
export type PictureSize = {width: number; height: number};

export interface PictureProps {
  source?: PictureSource | PictureSource[];
  placeholder?: PictureSource | string;
  contentFit?: 'cover' | 'contain';
  placeholderContentFit?: 'cover' | 'contain';
  cachePolicy?: 'memory' | 'disk';
  recyclingKey?: string;
  transition?: number;
  autoplay?: boolean;
  tintColor?: string;
  onLoad?: (size: PictureSize) => void;
  onError?: (error: unknown) => void;
  /** If not given, a screen reader passes the picture over. */
  accessibilityLabel?: string;
  style?: StyleProp<ImageStyle>;
  testID?: string;
  nativeID?: string;
}

export type PictureBackgroundProps = Omit<PictureProps, 'style'> & {style?: StyleProp<ViewStyle>; children?: ReactNode};
export type SvgDocumentProps = PictureSize & {uri: string; headers?: Record<string, string>; onError: () => void};
type PictureRequest = {url: string; headers?: Record<string, string>; cacheKey: string; cacheFolder: string};

interface PictureCache {
  /** Android gives no `mediaType`. */
  load(source: PictureRequest): Promise<PictureSize & {mediaType?: string}>;
  /** Never throws. */
  prefetch(picture: PictureAddress): void;
  /**
   * Deletes what the device keeps of a server; Android, of all servers. Cached pictures lie outside a server's folder,
   * so a sign-out must clear them itself. Safe to repeat, also in a later run of the app.
   */
  clear(cachePath: string): Promise<void>;
}

export interface ImagesDriver {
  Picture: ComponentType<PictureProps>;
  /** Draws an SVG file as a picture, never as markup: markup can carry script. */
  SvgDocument: ComponentType<SvgDocumentProps>;
  pictureCache: PictureCache;
}

export const {Picture, SvgDocument, pictureCache} = driver;

export function PictureBackground({style, children, ...picture}: PictureBackgroundProps) {
  return (
    <View style={[styles.frame, style]}>
      <Picture {...picture} style={StyleSheet.absoluteFill} />
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  frame: {overflow: 'hidden'},
});
