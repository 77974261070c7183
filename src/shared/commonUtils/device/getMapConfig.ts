/*
 * Builds the list of map style rules from the edition's palette with two small helpers, one that
 * sets a colour and one that switches geometry or labels on or off. Each call returns a new array,
 * but the colours are read once, when the module loads.
 */
import { OV_CONSTANTS } from '@/core/constants/first'
import { THEME_CONSTANTS } from '@/core/edition'

interface MapStyle {
  featureType: string
  elementType?: 'geometry' | 'labels'
  stylers: ({ visibility: 'on' | 'off' } | { color: string })[]
}

/**
 * Each becomes a feature type such as "poi.school" whose labels are switched off.
 */
const UNNAMED_PLACES = ['business', 'park', 'place_of_worship', 'school', 'sports_complex']
const { primaryLight, primaryBase, accentBase, white } = THEME_CONSTANTS.PALETTE
/**
 * Without an elementType the key is left out, so the rule covers the whole feature, as the first
 * water rule does before the next one sets its geometry.
 */
const painted = (featureType: string, color: string, elementType?: MapStyle['elementType']): MapStyle =>
  ({ featureType, ...elementType && { elementType }, stylers: [{ color }] })
const shown = (featureType: string, elementType: MapStyle['elementType'], visibility: 'on' | 'off'): MapStyle =>
  ({ featureType, elementType, stylers: [{ visibility }] })

/** The style rules of every map, in the edition's colours. */
export const getMapConfig = (): MapStyle[] => [
  shown('administrative', 'geometry', 'off'),
  shown('administrative', 'labels', 'on'),
  painted('landscape', primaryLight, 'geometry'),
  painted('poi', primaryLight, 'geometry'),
  ...UNNAMED_PLACES.map((place) => shown(`poi.${place}`, 'labels', 'off')),
  painted('road', white, 'geometry'),
  painted('water', primaryBase),
  painted('water', accentBase, 'geometry'),
  ...THEME_CONSTANTS.APP_PORTAL === OV_CONSTANTS.THEME_NAME.VELMONT ? [painted('water', white, 'labels')] : [],
]
