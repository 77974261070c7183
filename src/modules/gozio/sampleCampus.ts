/*
 * Holds fixed sample data for one campus: places with their chips, shops, physicians and a week of
 * hours.
 */
import type { PlaceHours } from './placeDetail'

export const places = [
  {
    name: 'Larkfield Medical Center', address: '100 Main Street, Boise, ID, 83702', distance: '2 miles', latitude: 43.6166, longitude: -116.2009,
    chips: [{ name: 'North Building', place_id: 'north' }, { name: 'Heart Center', place_id: 'heart' }],
  },
  {
    name: 'Larkfield Children’s Hospital', address: '12 River Street, Boise, ID, 83702', distance: '3 miles', latitude: 43.6141, longitude: -116.2146,
    chips: [{ name: 'Outpatient Clinic', place_id: 'outpatient' }],
  },
]
/**
 * Distances and hours are finished texts here; nothing calculates them.
 */
export const shops = [
  { name: 'Campus Pharmacy', distance: '120 feet', hours: 'Open until 8:00 pm' },
  { name: 'Garden Café', distance: '300 feet', hours: 'Open until 5:30 pm' },
]
export const physicians = [
  { name: 'Dr. Hannah Ivers', title: 'Family Medicine', address: 'Larkfield Medical Center' },
  { name: 'Dr. Omar Reyes', title: 'Cardiology', address: 'Heart Center' },
]
const workday: [number, number][] = [[800, 1700]]
/**
 * One entry per day. The five middle days share the same `workday` array, so changing it in place
 * would change all five.
 */
export const week: PlaceHours = [false, workday, workday, workday, workday, workday, [[900, 1200]]]
