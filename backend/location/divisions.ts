/** South, west, north and east, in degrees. */
type Box = readonly [number, number, number, number]

/** One node of the national division tree. */
export interface Division {
  code: string
  name: string
  /** 1 province, 2 city, 3 district. */
  level: 1 | 2 | 3
  /** A city of a province's rank: below it stands one "市辖区" in the place of cities. */
  municipality?: true
  children?: readonly Division[]
  /** Of districts only. Boxes of neighbours overlap. */
  box?: Box
}

const district = (code: string, name: string, ...box: Box): Division => ({
  code,
  name,
  level: 3,
  box,
})

const chengdu = [
  district('510104', '锦江区', 30.55, 104.06, 30.68, 104.17),
  district('510105', '青羊区', 30.63, 103.91, 30.72, 104.09),
  district('510106', '金牛区', 30.66, 103.96, 30.79, 104.1),
  district('510107', '武侯区', 30.5, 103.93, 30.66, 104.1),
  district('510108', '成华区', 30.61, 104.07, 30.74, 104.21),
  district('510112', '龙泉驿区', 30.45, 104.13, 30.72, 104.45),
  district('510113', '青白江区', 30.66, 104.13, 30.92, 104.49),
  district('510114', '新都区', 30.69, 103.9, 30.96, 104.28),
  district('510115', '温江区', 30.6, 103.69, 30.8, 103.93),
  district('510116', '双流区', 30.22, 103.79, 30.67, 104.25),
  district('510117', '郫都区', 30.7, 103.7, 30.95, 104.04),
  district('510118', '新津区', 30.32, 103.69, 30.55, 103.98),
  district('510121', '金堂县', 30.48, 104.34, 30.96, 104.88),
  district('510129', '大邑县', 30.41, 102.99, 30.84, 103.75),
  district('510131', '蒲江县', 30.08, 103.31, 30.35, 103.7),
  district('510181', '都江堰市', 30.74, 103.41, 31.37, 103.8),
  district('510182', '彭州市', 30.9, 103.58, 31.43, 104.17),
  district('510183', '邛崃市', 30.2, 103.06, 30.55, 103.76),
  district('510184', '崇州市', 30.49, 103.12, 30.89, 103.82),
  district('510185', '简阳市', 30.09, 104.18, 30.66, 104.89),
]

const mianyang = [
  district('510703', '涪城区', 31.25, 104.49, 31.7, 104.85),
  district('510704', '游仙区', 31.3, 104.65, 31.79, 105.2),
  district('510705', '安州区', 31.32, 104.09, 31.79, 104.64),
  district('510722', '三台县', 30.71, 104.72, 31.44, 105.31),
  district('510723', '盐亭县', 30.89, 105.2, 31.5, 105.71),
  district('510725', '梓潼县', 31.41, 104.95, 31.85, 105.46),
  district('510726', '北川羌族自治县', 31.58, 103.75, 32.24, 104.74),
  district('510727', '平武县', 31.98, 103.84, 33.03, 104.99),
  district('510781', '江油市', 31.53, 104.51, 32.32, 105.28),
]

const chongqing = [
  district('500103', '渝中区', 29.53, 106.5, 29.58, 106.6),
  district('500104', '大渡口区', 29.36, 106.4, 29.51, 106.53),
  district('500105', '江北区', 29.55, 106.43, 29.68, 106.89),
  district('500106', '沙坪坝区', 29.46, 106.24, 29.78, 106.52),
  district('500107', '九龙坡区', 29.26, 106.25, 29.56, 106.55),
  district('500108', '南岸区', 29.44, 106.54, 29.62, 106.79),
  district('500109', '北碚区', 29.65, 106.26, 30.11, 106.72),
  district('500112', '渝北区', 29.57, 106.45, 30.1, 106.98),
  district('500113', '巴南区', 29.12, 106.43, 29.76, 106.99),
]

export const provinces: readonly Division[] = [
  {
    code: '510000',
    name: '四川省',
    level: 1,
    children: [
      { code: '510100', name: '成都市', level: 2, children: chengdu },
      { code: '510700', name: '绵阳市', level: 2, children: mianyang },
    ],
  },
  {
    code: '500000',
    name: '重庆市',
    level: 1,
    municipality: true,
    children: [{ code: '500100', name: '市辖区', level: 2, children: chongqing }],
  },
]
