/*
 * Checks which spellings `unitOf` recognizes, and how the height, temperature and weight filters
 * use the unit or do without it.
 */
import { expect, test } from 'vitest'
import { Orvia } from '@/core/orvia'
import './numbers'
import { unitOf } from './units'

const { massConversion, toFahrenheit, toFeetInch } = Orvia.filters

// Spellings are split at spaces, so each must be one word. The last row holds units that have to
// stay unknown: "mg/dL" must not pass for a weight.
test.each([
  ['lbs', 'LB lb lbs. Pounds [lb_av] libras'], ['kg', 'kg KGS. Kilograms kilogramos'], ['gm', 'g gm Grams'], ['ounce', 'oz OZ. [oz_av]'],
  ['stone', 'st'], ['mm', 'mm MM Millimeters'], ['cm', 'CM cm. centímetros'], ['m', 'm metres'], ['in', 'in Inches [in_i] [in_us] inch(es) pulgadas " in.'],
  ['ft', 'ft FT. feet [ft_i] pies'], ['Celsius', 'C °C ºc &deg;C Cel Celsius'], ['Farenheit', 'F °F &deg;F degF [degF] Fahrenheit Farenheit'],
  [undefined, 'mmHg bpm mg/dL mmol/L % kg/m2 mcg min 10³/µL'],
])('%s may be written %s', (unit, texts) => {
  expect(texts.split(' ').map(unitOf)).toEqual(texts.split(' ').map(() => unit))
})

// 1680 "in" exceeds the tallest height of 118 inches, so the number decides: above 300 it counts
// as millimetres, 66.1 inches, 5'6". 107 "in" is possible and stays. 167.6 cm are 65.98 inches,
// which the added .05 lifts to 66. Without a unit, 37 degrees count as Celsius and 98.6 as
// Fahrenheit.
test.each([
  [toFeetInch(178, 'CM'), '5\'10"'], [toFeetInch(167.6, 'cm'), '5\'6"'], [toFeetInch(5.9, 'ft'), '5\'10"'], [toFeetInch(1778, 'mm'), '5\'10"'], [toFeetInch(70), '5\'10"'], [toFeetInch(178), '5\'10"'], [toFeetInch(1680, 'in'), '5\'6"'], [toFeetInch(178, 'in'), '5\'10"'], [toFeetInch(107, 'in'), '8\'11"'], [toFeetInch(20, 'in'), '1\'8"'], [toFeetInch(914.5), '3\''],
  [toFeetInch(6, 'Feet'), '6\''], [toFahrenheit(38.5, 'C'), 101.3], [toFahrenheit(38.5, 'degrees Celsius'), 101.3], [toFahrenheit(98.6, '&deg;F'), 98.6],
  [toFahrenheit(98.6), 98.6], [toFahrenheit(37), 98.6], [Math.round(massConversion(77.5, 'lbs', 'KG')), 171], [Math.round(massConversion(171, 'lb', 'LBS.')), 171],
])('%s is %s', (shown, expected) => { expect(shown).toBe(expected) })
